#include "tutorials/FirstGameSteps.h"

#include "actions/AbstractAction.h"
#include "session/GameController.h"
#include "tutorials/GameFtueController.h"

ActionPtr ActionShowDiceSelectionScreen::Create(std::vector<std::string> diceIds) {
  return AtOnce("ActionShowDiceSelectionScreen", [] { GameFtueController::Instance().CheckAndStartScriptedFtue(); });
}

ActionPtr ActionOpenInGameFtueChest::Create(InGameChestFor chestFor, std::string frameId, int cash, int coins) {
  return Queued("ActionOpenInGameFtueChest", [] {});
}
