#pragma once
// Leads the player from the loading scene to the lobby.

#include "foundation/AbstractController.h"

class LoginController : public AbstractController<LoginController> {
 public:
  void OnLoadingSceneLoad();
  void OnPermissionsAsked();

  // The server's record of the player is in use.
  bool IsLoggedIn() const { return isLoggedIn_; }
  bool IsLoginInProgress() const { return loginInProgress_; }

  // From the loading scene on, with features that begin anew.
  void ReloadGame();

 private:
  engine::Routine LoadLobby();

  bool isLoggedIn_ = false, loginInProgress_ = false;
};
