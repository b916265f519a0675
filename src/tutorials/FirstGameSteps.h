#pragma once
// What the server gives to a new player during his first game.

#include <string>
#include <vector>

#include "actions/IAction.h"

// He chooses his dice before it begins.
namespace ActionShowDiceSelectionScreen {
ActionPtr Create(std::vector<std::string> diceIds);
}

enum class InGameChestFor { NONE, FRAME, REROLL, CASH_AND_COINS };
struct InGameReward {
  InGameChestFor chestFor = InGameChestFor::NONE;
  std::string frameId;
  int cash = 0, coins = 0;
};
// At once, before the steps that show what it is for: those are dropped when the line breaks.
namespace ActionKeepInGameReward {
ActionPtr Create(InGameReward reward);
}
// A chest for each of those that are kept.
namespace ActionOpenInGameFtueChest {
ActionPtr Create();
}
