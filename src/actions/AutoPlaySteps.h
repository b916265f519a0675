#pragma once
// Steps for moves that nobody chooses, and for players whom the server plays for.

#include <vector>

#include "actions/IAction.h"
#include "protocol/SharedReaders.h"

// Moves a pawn of the local player when there is nothing to choose.
namespace ActionCheckAndDoAutoMove {
ActionPtr Create(int index, PawnHighlightMap pawnHighlight, std::vector<int> diceValues);
}

namespace ActionAutoBot {
ActionPtr Create(int userIndex, bool autoBotOn);
}
