#include "minigames/DailyBonusController.h"

#include "actions/ActionController.h"
#include "config/ExperimentController.h"
#include "foundation/Clock.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbySteps.h"
#include "lobby/PopupSteps.h"
#include "notices/NotificationHelper.h"
#include "player/Receipts.h"
#include "player/UserController.h"
#include "player/UserDocument.h"
#include "startup/SessionController.h"

template void AbstractController<DailyBonusController>::Make();

namespace {

void Remind(std::int64_t secondsLeft) {
  if (secondsLeft != -1) NotificationHelper::QueueDailyLoginBonusNotification(static_cast<int>(secondsLeft));
}

}  // namespace

// ---- What the server has told

void DailyBonusController::OnUserGetResponse(const UserGetResponseData& user) {
  if (SessionController::Instance().ShowNotParseOfflineUserDoc()) return;
  const UserModel& known = TheUser();
  const Balance whole = Balance{known.Coins, known.Cash, known.Xp} + known.ToShow;
  Take(user.time_remaining_in_next_collect, user.daily_bonus_granted, user.bMeta, user.progressiveDbData);
  Remind(user.dlb_off);
  if (user.daily_bonus_granted) UserController::Instance().TakeBalance(whole);
}

void DailyBonusController::OnReceiptGet(const ReceiptGetResponse& receipt) {
  Take(receipt.next_daily_bonus, receipt.daily_bonus_granted, receipt.bMeta, receipt.progressiveDbData);
  if (eligibleForBonus_) Run(ActionShowInTurn::Create(AtOnce("DailyBonus", [] { Instance().ShowWaiting(); })));
}

void DailyBonusController::OnClaimBonusResponse(const ClaimDailyBonusResponse& reply) {
  Take(reply.next_daily_bonus, reply.daily_bonus_value > 0, reply.bMeta, reply.progressiveDbData);
  Remind(reply.dlb_off);
  OnClaimed.Raise();
  ShowWaiting();
}

// A bonus is told once, so it waits until it is seen, whatever else comes meanwhile.
void DailyBonusController::Take(std::int64_t secondsLeft, bool isGranted, const DailyBonusMeta& fixed,
                                const ProgressiveDailyBonusMeta& days) {
  timeToDailyBonus_ = Utils::Sum(Utils::SecondsNow(), secondsLeft);
  isInitialized_ = true;
  if (eligibleForBonus_ && !isGranted) return;
  fixed_ = fixed;
  days_ = days;
  if (!isGranted) return;
  eligibleForBonus_ = true;
  const auto today = days_.RewardData.find(days_.CurrentDay);
  const bool isDoubled = IsEligibleForProgressiveBonus() && today != days_.RewardData.end() && today->second.Doubleup;
  KeepBack(isDoubled ? Reward() + Reward() : Reward());
}

std::int64_t DailyBonusController::TimeToBonus() const {
  return isInitialized_ ? timeToDailyBonus_ - Utils::SecondsNow() : 0;
}

bool DailyBonusController::IsEligibleForProgressiveBonus() const {
  const int variant =
      ExperimentController::Instance().GetVariantForExperiment(ExperimentController::ExperimentNames::DARU_PROGRESSIVE_DAILY_BONUS);
  return variant > 1 && !days_.RewardData.empty() && (days_.CurrentDay >= 1 || !eligibleForBonus_);
}

Balance DailyBonusController::Reward() const {
  const auto positive = [](std::int64_t amount) { return std::max<std::int64_t>(0, amount); };
  if (!IsEligibleForProgressiveBonus()) return {positive(fixed_.coins), 0, 0};
  const auto today = days_.RewardData.find(days_.CurrentDay);
  if (today == days_.RewardData.end()) return {};
  return {positive(today->second.Coins), positive(today->second.Cash), positive(today->second.Xp)};
}

// ---- Popups

void DailyBonusController::ShowWaiting() {
  if (!eligibleForBonus_) return;
  Telemetry::Count({"dailybonus_popup", 1, "open"});
  ShowDailyBonusPopup();
}

void DailyBonusController::ShowDailyBonusPopup() {
  Run(AtOnce("ActionShowDailyBonusPopup", [this](LobbyComponentHolder&) {
    Run(ActionShowPopup::Create(IsEligibleForProgressiveBonus() ? POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP
                                                                : POPUPS.DAILY_BONUS_POPUP));
  }));
}

// ---- Collecting

void DailyBonusController::KeepBack(const Balance& granted) {
  kept_ = kept_ + granted;
  UserController::Instance().ShowLater(granted);
}

void DailyBonusController::OnFilmPaid() { KeepBack(Reward()); }

Balance DailyBonusController::Collect() {
  const Balance all = std::exchange(kept_, {});
  UserController::Instance().Show(all);
  return all;
}
