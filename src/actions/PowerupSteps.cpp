#include "actions/PowerupSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/PlayerComponent.h"
#include "foundation/DaruCache.h"
#include "session/GameController.h"
#include "startup/UserController.h"

ActionPtr ActionEnablePowerup::Create(int index) {
  return Queued("ActionEnablePowerup", [] {});
}

ActionPtr ActionUpdatePowerUp::Create(int userIndex, int powerUpCashLeft, int powerUpCount) {
  return AtOnce("ActionUpdatePowerUp", [] {});
}

ActionPtr ActionResetPowerUpHighlight::Create() {
  return AtOnce("ActionResetPowerUpHighlight", [] {});
}

ActionPtr ActionShowPowerupHelpPopup::Create() {
  return AtOnce("ActionShowPowerupHelpPopup", [] {});
}

ActionPtr ActionUpdatePowerUpStateV2::Create(int powerUpCountLeft, int nextPowerUpCash) {
  return AtOnce("ActionUpdatePowerUpStateV2", [] {});
}

ActionPtr ActionResetPowerUpStateV2::Create() {
  return AtOnce("ActionResetPowerUpStateV2", [] {});
}

ActionPtr ActionUpdateReRollTimerAndShowNudge::create(int nudgeId, float timer) {
  constexpr int kNudges = 5, kReRolls = 9, kGames = 2;  // shown in all, used in all, to be played before
  return Queued("ActionUpdateReRollTimerAndShowNudge", [=](ComponentHolder& game) {
    if (!GameController::Instance().Game() || nudgeId == -1 || timer == -1) return;
    if (DaruCache::ContextualNudgeTooltipsShown() >= kNudges || DaruCache::reRollButtonTapCount() >= kReRolls) return;
    if (TheUser().GamesPLayed <= kGames) return;
    if (auto seat = game.GetBoard()->GetPlayerComponent(TheGame().MyIndex()))
      seat->UpdateReRollTimerAndShowNudge(nudgeId, timer);
  });
}
