#include "startup/PreloadController.h"

#include "engine/Template.h"
#include "startup/SceneController.h"
#include "startup/SplashScreenController.h"

COMPONENT(PreloadController)
COMPONENT(SplashScreenController)

void PreloadController::OnStart() {
  SceneController& scenes = SceneController::Instance();
  if (scenes.currentScene() == SceneController::PRELOAD_SCENE_NAME) scenes.loadLoadingScene(false);
}

void PreloadController::CacheNextScene() {
  const SceneController& scenes = SceneController::Instance();
  if (scenes.IsInLoading()) SceneController::CacheScene(SceneController::LOBBY_SCENE_NAME);
  if (scenes.IsInLobby()) SceneController::CacheScene(SceneController::GAME_SCENE_NAME);
}
