#include "actions/HighlightSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/DaruBase.h"
#include "rules/PawnIdentifier.h"

ActionPtr ActionStopTileHighlight::Create() {
  return AtOnce("ActionStopTileHighlight", [] {});
}

ActionPtr ActionStartPlayerBaseHightlight::Create(int index) {
  return AtOnce("ActionStartPlayerBaseHightlight", [index](ComponentHolder& game) {
    for (int player = 0; player < 4; ++player)
      if (engine::Ref<DaruBase> base = game.GetBoard()->GetPlayerBaseByIndex(player))
        player == index ? base->EnablePlayerBase() : base->DisablePlayerBase();
  });
}

ActionPtr ActionPawnHighlight::Create(int index, const std::vector<PawnIdentifier>& pawns, bool shouldShowHighlight) {
  return Create(index, pawns, {}, {}, shouldShowHighlight, -1);
}
ActionPtr ActionPawnHighlight::Create(int index, const std::vector<PawnIdentifier>& pawns1,
                                      const std::vector<PawnIdentifier>& pawns2, const std::vector<int>& values,
                                      bool shouldShowHighlight, int killedIndex) {
  return Queued("ActionPawnHighlight", [] {});
}
