#include "actions/HighlightSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/DaruBase.h"

ActionPtr ActionPawnHighlight::Create(int index, const std::vector<PawnIdentifier>& pawns, bool shouldShowHighlight) {
  return Create(index, pawns, {}, {}, shouldShowHighlight, -1);
}

ActionPtr ActionPawnHighlight::Create(int index, std::vector<PawnIdentifier> pawns1, std::vector<PawnIdentifier> pawns2,
                                      std::vector<int> values, bool shouldShowHighlight, int killedIndex) {
  return Queued("ActionPawnHighlight", [] {});
}

ActionPtr ActionTogglePawnHighlight::Create(int index, bool value) {
  return AtOnce("ActionTogglePawnHighlight", [] {});
}

ActionPtr ActionHideAllPawnPointer::Create(int playerIndex, bool callPointShow, int currPawn, bool removeHints) {
  return AtOnce("ActionHideAllPawnPointer", [] {});
}

ActionPtr ActionStartPlayerBaseHightlight::Create(int index) {
  return AtOnce("ActionStartPlayerBaseHightlight", [index](ComponentHolder& game) {
    for (int player = 0; player < 4; ++player)
      if (engine::Ref<DaruBase> base = game.GetBoard()->GetPlayerBaseByIndex(player))
        player == index ? base->EnablePlayerBase() : base->DisablePlayerBase();
  });
}

ActionPtr ActionStopTileHighlight::Create() {
  return AtOnce("ActionStopTileHighlight", [] {});
}

ActionPtr ActionHandleTooltipShow::Create(int userId, int pawnId) {
  return AtOnce("ActionHandleTooltipShow", [] {});
}

ActionPtr ActionShowTurnOffHintsFTUE::Create(bool show) {
  return AtOnce("ActionShowTurnOffHintsFTUE", [] {});
}
