#include "lobby/LobbyPopups.h"

#include "lobby/LevelUpSteps.h"

COMPONENT(LobbyPopups)

void LobbyPopups::CheckAndShowLevelUpPopup() { Run(ActionShowLevelUpPopup::Create()); }
