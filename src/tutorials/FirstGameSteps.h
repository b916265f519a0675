#pragma once
// What the server gives to a new player during his first game.

#include <string>
#include <vector>

#include "actions/IAction.h"

// He chooses his dice before it begins.
namespace ActionShowDiceSelectionScreen {
ActionPtr Create(std::vector<std::string> diceIds);
}

// A chest for each of the first three pawns that come home.
enum class InGameChestFor { NONE, FRAME, REROLL, CASH_AND_COINS };
namespace ActionOpenInGameFtueChest {
ActionPtr Create(InGameChestFor chestFor, std::string frameId, int cash, int coins);
}
