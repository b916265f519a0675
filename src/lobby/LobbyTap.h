#pragma once
// What the taps in the lobby have in common. Bodies are tokens.

#include "actions/AbstractAction.h"
#include "foundation/SoundManager.h"
#include "lobby/ActionShowGenericPopup.h"
#include "lobby/PopupController.h"
#include "protocol/NetworkController.h"

namespace LobbyTap {

inline void Click() { SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON); }

// Tells the player when he is.
inline bool IsOffline(const char* body = "OFFLINE_MSG_TOKEN") {
  if (!NetworkController::Instance().IsUserOffline()) return false;
  Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", body));
  return true;
}

// The answer of a button whose feature is still to come.
inline void TellComing() { Run(ActionShowGenericPopup::Create("COMING_SOON_TITLE", "COMING_SOON_TEXT")); }

// The popup of a feature. None for one that is still to come, which the player is told.
inline PopupController::Popup GetPopup(int popup) {
  PopupController::Popup found = PopupController::Instance().GetPopup(popup);
  if (!found) TellComing();
  return found;
}
inline void Open(int popup) { PopupController::Instance().ShowPopup(GetPopup(popup)); }

}  // namespace LobbyTap
