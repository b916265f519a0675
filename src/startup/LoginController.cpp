#include "startup/LoginController.h"

#include "foundation/DaruCache.h"
#include "startup/ApplicationController.h"
#include "startup/PermissionController.h"
#include "startup/SceneController.h"

// The very first time the player is asked for permissions before anything else.
void LoginController::OnLoadingSceneLoad() {
  if (DaruCache::PrivacyPolicyShown()) {
    Start(LoadLobby());
  } else {
    PermissionController::Instance().AskPermissions();
  }
}

void LoginController::OnPermissionsAsked() {
  DaruCache::SetPrivacyPolicyShown(true);
  Start(LoadLobby());
}

engine::Routine LoginController::LoadLobby() {
  co_await engine::Seconds(1);  // the way of the bar, so that it does not just flash up
  SceneController::Instance().loadLobbyScene(false);
}

void LoginController::ReloadGame() {
  SceneController::Instance().loadLoadingScene(false);
  ApplicationController::Instance().OnReload();
}
