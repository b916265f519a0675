#include "startup/LoginController.h"

#include "startup/ApplicationController.h"
#include "startup/SceneController.h"

void LoginController::OnLoadingSceneLoad() { Start(LoadLobby()); }

engine::Routine LoginController::LoadLobby() {
  co_await engine::Seconds(1);  // the way of the bar, so that it does not just flash up
  SceneController::Instance().loadLobbyScene(false);
}

void LoginController::ReloadGame() {
  SceneController::Instance().loadLoadingScene(false);
  ApplicationController::Instance().OnReload();
}
