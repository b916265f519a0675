#pragma once
// Steps that show what a player can move, and where to.

#include <vector>

#include "actions/IAction.h"
#include "protocol/SharedReaders.h"
#include "rules/CellIdentifierWithMove.h"

// Makes the pawns touchable that can move with one of the values, and marks what they reach.
namespace ActionPawnHighlight {
ActionPtr Create(int index, const std::vector<PawnIdentifier>& pawns, bool shouldShowHighlight);
// The pawns of the first value, those of the second, the values; a captured player or -1.
ActionPtr Create(int index, std::vector<PawnIdentifier> pawns1, std::vector<PawnIdentifier> pawns2,
                 std::vector<int> values, bool shouldShowHighlight, int killedIndex);
}  // namespace ActionPawnHighlight

// The rings of his pawns that may be moved.
namespace ActionTogglePawnHighlight {
ActionPtr Create(int index, bool value);
}

// Once a choice is made. The pawn just chosen is -1 for none.
namespace ActionHideAllPawnPointer {
ActionPtr Create(int playerIndex, bool callPointShow, int currPawn, bool removeHints);
}

// The base of the player on turn pulses, the others rest.
namespace ActionStartPlayerBaseHightlight {
ActionPtr Create(int index);
}

// The cells that the local player's pawns reach with one of the values, until they are no longer marked.
namespace ActionTileHighlight {
ActionPtr Create(std::vector<int> diceVals);
}
namespace ActionStopTileHighlight {
ActionPtr Create();
}

// ---- Hints for the local player

// The bubbles beside the cells that a pawn reaches.
namespace ActionShowPawnActiveScreenHints {
ActionPtr Create(int pawnId, int playerId, bool isShow);
}
// Before a pawn is chosen: whom all of them could capture, and where they would be safe.
namespace ActionShowRemoveRestingScreenHints {
ActionPtr Create(std::vector<CellIdentifierWithMove> pawnFinalPositions, bool isShow);
}
// Why a pawn that he has tapped can't move.
namespace ActionHandleTooltipShow {
ActionPtr Create(int userId, int pawnId);
}
