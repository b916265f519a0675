#include "challenges/QuestSteps.h"

#include "actions/AbstractAction.h"
#include "challenges/QuestController.h"
#include "lobby/LobbyComponent.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyEvents.h"
#include "lobby/LobbyTap.h"

// ---- The island

ActionPtr ActionShowQuestPopup::Create() {
  return AtOnce("ActionShowQuestPopup", [] { LobbyTap::Open(POPUPS.QUEST_POPUP); });
}

ActionPtr ActionUpdateEventUI::Create() {
  return AtOnce("ActionUpdateEventUI", [] {});
}

ActionPtr ActionRefreshQuestPopup::Create() {
  return AtOnce("ActionRefreshQuestPopup", [] {});
}

// ---- Around it

ActionPtr ActionUpdateEventLobbyBtn::Create(int greenCount, int redCount) {
  return AtOnce("ActionUpdateEventLobbyBtn", [=](LobbyComponentHolder& lobby) {
    lobby.GetLobbyComponent()->Events->UpdateEventLobbyButton(greenCount, redCount);
  });
}

ActionPtr ActionShowQuestNotif::Create(const std::string&, int, const std::string&, int) {
  return AtOnce("ActionShowQuestNotif", [] {});
}
