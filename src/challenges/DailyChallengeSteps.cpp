#include "challenges/DailyChallengeSteps.h"

#include "actions/ActionController.h"
#include "challenges/DailyChallengeController.h"
#include "challenges/DailyChallengePopup.h"
#include "challenges/DailyChallengeQuestions.h"
#include "foundation/Constants.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyComponent.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyFeatures.h"
#include "player/UserController.h"
#include "popups/PopupSteps.h"
#include "store/StoreSteps.h"

namespace {

using Board = DailyChallengePopup;

template <class F>
ActionPtr AtBoard(const char* name, F function) {
  return AtPopup<Board>(name, POPUPS.DAILY_CHALLENGE_POPUP, std::move(function));
}

void AskForTask(int bucketId, bool isRefresh) {
  const DailyChallengeData& data = DailyChallengeController::Instance().Data();
  const bool isFree = isRefresh && data.freeReplace;
  const bool isKnown = data.newType == CURRENCY_TYPE::COINS || data.newType == CURRENCY_TYPE::CASH;
  if (!isFree && (!isKnown || UserController::Instance().IsInsufficientCurrency(data.newType, data.newCost)))
    return Run(ActionShowInsufficientFundsPopup::Create(data.newType, data.newCost, true, "Daily_Challenge_New_Task"));
  PopupController::Instance().ShowPopup<DailyChallengeGenericPopup>(
      POPUPS.DAILY_CHALLENGE_GENERIC_POPUP,
      [&](auto& popup) { popup.Setup(isRefresh, isFree, bucketId, data.newCost, data.newType); });
  Telemetry::Count({"popup", 1, isRefresh ? "replace_task" : "buy_challenge",
                    isFree      ? "free"
                    : isRefresh ? "paid"
                                : ""});
}

}  // namespace

ActionPtr ActionDailyChallengeInit::Create() { return AtBoard("ActionDailyChallengeInit", &Board::Refresh); }

ActionPtr ActionDailyChallengeUpdateTask::Create(int bucketId) {
  return AtBoard("ActionDailyChallengeUpdateTask", [=](Board& board) { board.UpdateTaskObjectUI(bucketId); });
}

ActionPtr ActionDailyChallengeUpdateMilestone::Create() {
  return AtBoard("ActionDailyChallengeUpdateMilestone", [](Board& board) { board.UpdateMilestoneProgressUI(false); });
}

ActionPtr ActionDailyChallengeUpdateAds::Create(bool adsAvailable) {
  return AtBoard("ActionDailyChallengeUpdateAds", [=](Board& board) { board.UpdateTaskAdState(adsAvailable); });
}

ActionPtr ActionDailyChallengeTaskReward::Create(int bucketId) {
  return AtBoard("ActionDailyChallengeTaskReward", [=](Board& board) { board.OnTaskRewardSuccess(bucketId); });
}

ActionPtr ActionDailyChallengeNewTask::Create(int bucketId) {
  return AtBoard("ActionDailyChallengeNewTask", [=](Board& board) { board.OnNewTask(bucketId); });
}

ActionPtr ActionDailyChallengeTaskSpinnerSet::Create(int bucketId, bool isEnabled) {
  return AtBoard("ActionDailyChallengeTaskSpinnerSet",
                 [=](Board& board) { board.SetSpinnerOnTaskCollect(bucketId, isEnabled); });
}

ActionPtr ActionDailyChallengeMilestoneSpinnerSet::Create(bool isEnabled) {
  return AtBoard("ActionDailyChallengeMilestoneSpinnerSet",
                 [=](Board& board) { board.SetSpinnerOnMilestoneCollect(isEnabled); });
}

ActionPtr ActionGetNextDailyChallengeTask::Create(int bucketId, bool isRefresh) {
  return Queued("ActionGetNextDailyChallengeTask", [=] { AskForTask(bucketId, isRefresh); });
}

ActionPtr ActionDailyChallengeEndQuestion::Create(int bucketId) {
  return AtPopup<DailyChallengeGenericPopup>("ActionDailyChallengeEndQuestion", POPUPS.DAILY_CHALLENGE_GENERIC_POPUP,
                                             [=](DailyChallengeGenericPopup& question) { question.End(bucketId); });
}

ActionPtr ActionHandleDailyChallengeRedDot::Create() {
  return AtOnce("ActionHandleDailyChallengeRedDot", [](LobbyComponentHolder& lobby) {
    if (const auto& component = lobby.GetLobbyComponent()) component->Features->CheckAndEnableDailyChallengeButton();
  });
}
