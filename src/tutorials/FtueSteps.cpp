#include "tutorials/FtueSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/PlayerComponent.h"
#include "session/GameController.h"

ActionPtr ActionStartFTUE::Create(int index) {
  return AtOnce("ActionStartFTUE", [] {});
}

ActionPtr ActionProcessFtueFlow::Create(int index, const std::string& from) { return Create(index, {}, from); }
ActionPtr ActionProcessFtueFlow::Create(int index, const engine::Vec3& container, const std::string& from) {
  return Queued("ActionProcessFtueFlow", [] {});
}

ActionPtr ActionHideFTUE::Create(bool canEndState, bool reconnected, bool isEndingGame) {
  return AtOnce("ActionHideFTUE", [=](ComponentHolder& game) {
    if (isEndingGame) game.GetBoard()->EndFtue();
  });
}

ActionPtr ActionToggleSeatForFTUE::Create(bool isShown) {
  return AtOnce("ActionToggleSeatForFTUE", [=](ComponentHolder& game) {
    const engine::Ref<PlayerComponent> seat = game.GetBoard()->GetPlayerComponent(TheGame().MyIndex());
    if (!seat) return;
    seat->TogglePlayerComponentForFTUE(isShown);
    if (isShown) seat->ResetGift();
  });
}

ActionPtr ActionShowPawnActiveHintsFTUE::Create(int playerIndex, bool isShow, const std::string& removeReason) {
  return AtOnce("ActionShowPawnActiveHintsFTUE", [] {});
}

ActionPtr ActionShowTurnOffHintsFTUE::Create(bool isShow) {
  return AtOnce("ActionShowTurnOffHintsFTUE", [] {});
}
