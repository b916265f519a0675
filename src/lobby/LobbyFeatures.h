#pragma once
// The small buttons, one for each feature of the lobby: when each shows, its badge, and what a tap opens.

#include "engine/Component.h"

class LobbyFeatures : public engine::Component {
 public:
  // Each shows or hides its button, as often as it is asked.
  void CheckAndActivateDiceJackpotButton() {}
  void CheckAndActivateStarterPackButton() {}
  void CheckAndActivatePiggyBankButton() {}
  void CheckAndEnableDailyChallengeButton() {}
  void CheckAndShowInviteButton() {}
  void CheckAndShowLobbyVideobanner() {}
  void CheckAndSetRuvurarAredeLobbyButton() {}
  void CheckAndUpdateHatTrickButton() {}
};
