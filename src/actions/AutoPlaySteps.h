#pragma once
// Steps for moves that nobody chooses, and for players whom the server plays for.

#include <string>
#include <vector>

#include "actions/IAction.h"
#include "protocol/SharedReaders.h"

// Moves a pawn of the local player when there is nothing to choose.
namespace ActionCheckAndDoAutoMove {
ActionPtr Create(int index, PawnHighlightMap pawnHighlight, std::vector<int> diceValues);
}

// The server begins or ends to play for somebody.
namespace ActionAutoBot {
ActionPtr Create(int userIndex, bool autoBotOn);
}

// Lets the app's own server choose, as for a player whose time is up.
namespace ActionPerformAutoMove {
ActionPtr Create(const std::string& sessionId, int userIndex);
}
