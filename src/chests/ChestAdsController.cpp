#include "chests/ChestAdsController.h"

#include "ads/AdsController.h"
#include "chests/ChestController.h"
#include "foundation/Telemetry.h"
#include "player/UserController.h"

template void AbstractController<ChestAdsController>::Make();

namespace {

constexpr const char* kPlacement = AdsController::RewardedPlacements::CHEST_TIMER;

}  // namespace

void ChestAdsController::Initialize() {
  AdsController& ads = AdsController::Instance();
  ads.RegisterOnAdsAvailableCallback(kPlacement, this, &ChestAdsController::OnAdsAvailabilityChange);
  ads.RegisterOnAdClosedCallback(kPlacement, this, &ChestAdsController::OnAdsClosed);
}

bool ChestAdsController::IsAdsAvailable() const {
  return AdsController::Instance().IsRewardedVideoAvailable(kPlacement);
}

void ChestAdsController::TriggerAd(const std::string& slotIndex) {
  slotIndex_ = slotIndex;
  Telemetry::Count({"ads", 1, "chest_ad"});
  AdsController::Instance().ShowRewardedVideo(kPlacement, {{"slotIndex", slotIndex}});
}

void ChestAdsController::OnAdsClosed(bool, bool hasPaid) {
  const std::string slot = std::exchange(slotIndex_, "");
  if (hasPaid && !slot.empty()) {
    ChestController& chests = ChestController::Instance();
    chests.DecreaseTimeLeft(slot);
    if (UserModel* user = UserController::GetCurrentUser()) ++user->chestAdsWatchedToday;
    if (!chests.HasNotCrossedChestAdsLimit()) Telemetry::Count({"chest", 1, "chest_ad_limit"});
    OnAdsWatched.Raise(slot);
    chests.OnSlotsChanged.Raise();
    chests.PrepareChestUnlockLN();
  }
  OnAdsChange.Raise();
}
