#include "actions/ResultSteps.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"

ActionPtr ActionShowGameResultPopup::Create(const WinMeta& meta, bool isRushMode, bool isGameOver,
                                            bool isRematchAvailable, std::int64_t timer, bool justToRefresh) {
  return Queued("ActionShowGameResultPopup", [] {});
}

ActionPtr ActionHideGameResultPopup::Create() {
  return AtOnce("ActionHideGameResultPopup", [] {});
}

ActionPtr ActionStartInGameProgressionAndResultAnimation::Create(const ActionPtr& actionToRunAfterClaim,
                                                                 bool isQueuable) {
  return Step("ActionStartInGameProgressionAndResultAnimation", {.isQueueable = isQueuable},
              [=] { ActionController::Instance().RunAction(actionToRunAfterClaim); });
}

ActionPtr ActionShowRematchPopup::Create(const std::vector<std::string>& pids, bool isHost, int autoStartCountDown) {
  return AtOnce("ActionShowRematchPopup", [] {});
}

ActionPtr ActionShowRematchPopup::Create() {
  return AtOnce("ActionShowRematchPopup", [] {});
}

ActionPtr ActionUpdateRematchStatus::Create(const std::string& pid, RematchStatus status, int autoStartCountDown) {
  return AtOnce("ActionUpdateRematchStatus", [] {});
}

ActionPtr ActionShowCrown::Create(const WinMeta& winMeta) {
  return Queued("ActionShowCrown", [] {});
}
