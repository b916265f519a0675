#include "lobby/LobbyComponent.h"

#include "engine/Template.h"
#include "lobby/LobbyComponentHolder.h"
#include "startup/SceneController.h"

COMPONENT(LobbyComponent)
COMPONENT(LobbyComponentHolder)

void LobbyComponent::OnStart() {
  SceneController& scenes = SceneController::Instance();
  scenes.RunQueuedActions(scenes.currentScene());
  scenes.MarkSceneLoaded();
  scenes.RunQueuedActionsOnSceneLoadComplete(scenes.currentScene());
}
