#include "lobby/LobbyComponent.h"

#include "actions/ActionController.h"
#include "config/DownloadManager.h"
#include "engine/Template.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/PopupController.h"
#include "lobby/PopupSteps.h"
#include "protocol/RouterController.h"
#include "startup/SceneController.h"

COMPONENT(LobbyComponent)
COMPONENT(LobbyComponentHolder)

void LobbyComponent::OnStart() {
  SceneController& scenes = SceneController::Instance();
  PopupController::Instance().HideAllActivePopups();
  scenes.RunQueuedActions(scenes.currentScene());
  scenes.MarkSceneLoaded();
  DownloadManager::Instance().MarkInGame(false);
  scenes.RunQueuedActionsOnSceneLoadComplete(scenes.currentScene());
  // The router may have sent him away during a game.
  if (RouterController::HasInstance() && RouterController::Instance().IsRouterKicked())
    ActionController::Instance().RunAction(ActionShowDisconnectPopup::Create());
}
