#include "actions/TurnSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionSetPlayerTurn::Create(int index, const std::string& from, bool canReset, bool isQueueable,
                                      bool reconnected) {
  return Step("ActionSetPlayerTurn", {.isQueueable = isQueueable}, [] {});
}

ActionPtr ActionActivatePlayer::Create(int index, bool canReset, bool reconnected) {
  return Queued("ActionActivatePlayer", [] {});
}

ActionPtr ActionStartPlayerTimer::Create(int index, std::int64_t timer, bool shouldStartReRollTimer) {
  return Queued("ActionStartPlayerTimer", [] {});
}

ActionPtr ActionUpdateRushTimer::Create(bool startGame) {
  return AtOnce("ActionUpdateRushTimer", [] {});
}

ActionPtr ActionStopCountDown::Create() {
  return AtOnce("ActionStopCountDown", [] {});
}

ActionPtr ActionDisableAllPlayers::Create(bool canReset, bool isQueueable) {
  return Step("ActionDisableAllPlayers", {.isQueueable = isQueueable}, [] {});
}
