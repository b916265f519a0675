#include "session/VideoOffer.h"

#include "ads/AdsController.h"
#include "config/ExperimentController.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "session/GameController.h"

COMPONENT(VideoOffer)

namespace {

void LeaveForVideo(const char* kingdom, std::int64_t reward) {
  Telemetry::Count({"button", 1, kingdom, "result_screen"});
  GameController::Instance().SetRewardedAdsParams(reward);
  PlaySound(SOUNDS::CLICK_1);
  GameController::Instance().Disconnect(true, false);
}

}  // namespace

void VideoOffer::Offer(bool isEligible, std::int64_t reward) {
  constexpr std::int64_t kMostReward = 3000;
  reward_ = reward;
  isOffered_ = isEligible && reward <= kMostReward &&
               AdsController::Instance().IsRewardedVideoAvailable(AdsController::RewardedPlacements::REGAIN_COINS) &&
               Variant(ExperimentNames::DARU_RECOVER_COINS_ADS) >= 2 &&
               !GameController::Instance().IsLightResultScreen();
  Restore();
}

void VideoOffer::Hide() {
  DoubleupTooltip->SetActive(false);
  RecoverTooltip->SetActive(false);
}

void VideoOffer::Restore() {
  DoubleupTooltip->SetActive(isOffered_ && reward_ > 0);
  RecoverTooltip->SetActive(isOffered_ && reward_ <= 0);
}

void VideoOffer::OnDoubleupPressed() { LeaveForVideo("double_up_win", reward_); }
void VideoOffer::OnRecoverCoinsPressed() { LeaveForVideo("recover_coins", 0); }
