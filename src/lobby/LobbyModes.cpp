#include "lobby/LobbyModes.h"

#include "engine/Template.h"
#include "foundation/Feedback.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyTap.h"
#include "newgame/StartPopupSteps.h"

COMPONENT(LobbyModes)

void LobbyModes::OnlineStartgamepopup(bool) {
  Telemetry::Count({"button", 1, "lobby_mode", "Online", "", "parcheesi"});
  LobbyTap::Click();
  if (LobbyTap::IsOffline("ONLINE_MSG_TOKEN")) return;
  Run(ActionShowOnlineGamePopup::Create(RuleType::PARCHEESI, GameType::NONE));
}

void LobbyModes::OnComputerGamePressed() {
  Telemetry::Count({"button", 1, "lobby_mode", "Computer"});
  LobbyTap::Click();
  Run(ActionShowOnlineGamePopup::CreateOffline());
}

void LobbyModes::RemoveOnlineSpinner() { Utils::HideSpinner(OnlineButton); }
