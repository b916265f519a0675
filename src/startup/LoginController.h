#pragma once
// Leads the player from the loading scene to the lobby.

#include "foundation/AbstractController.h"

class LoginController : public AbstractController<LoginController> {
 public:
  void OnLoadingSceneLoad();

 private:
  engine::Routine LoadLobby();
};
