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
