#pragma once
// Steps that show what a player can reach.

#include <vector>

#include "actions/IAction.h"

struct PawnIdentifier;

namespace ActionStopTileHighlight {
ActionPtr Create();
}
// The base of the player on turn pulses, the others rest.
namespace ActionStartPlayerBaseHightlight {
ActionPtr Create(int index);
}
// The pawns that the player may move: with one die, or with each of two.
namespace ActionPawnHighlight {
ActionPtr Create(int index, const std::vector<PawnIdentifier>& pawns, bool shouldShowHighlight);
ActionPtr Create(int index, const std::vector<PawnIdentifier>& pawns1, const std::vector<PawnIdentifier>& pawns2,
                 const std::vector<int>& values, bool shouldShowHighlight, int killedIndex);
}  // namespace ActionPawnHighlight
