#include "startup/PreloadController.h"

#include "engine/Device.h"
#include "engine/Picture.h"
#include "engine/Service.h"
#include "engine/Template.h"
#include "startup/SceneController.h"
#include "startup/SplashScreenController.h"

template void AbstractController<PreloadController>::Make();

COMPONENT(PreloadController)
COMPONENT(SplashScreenController)

int PreloadController::QualityLevel() {
  const int memory = engine::The<engine::Device>().Info().memory;
  return memory < 2048 ? 2 : memory < 4096 ? 1 : 0;
}

void PreloadController::OnStart() {
  PreloadEvent.Add(this, &PreloadController::CheckAndCacheNextScene);
  engine::Sprite::SetQuality(QualityLevel());
  SceneController& scenes = SceneController::Instance();
  if (scenes.currentScene() == SceneController::PRELOAD_SCENE_NAME) scenes.loadLoadingScene(false);
}

void PreloadController::EnablePreloading() {
  preloadingEnabled_ = true;
  PreloadEvent.Raise();
}

// In a frame of its own, unless something else has begun by then.
void PreloadController::CheckAndCacheNextScene() {
  After("next scene", 0, [this] {
    const SceneController& scenes = SceneController::Instance();
    if (!preloadingEnabled_) return;
    if (scenes.IsInLoading()) SceneController::CacheScene(SceneController::LOBBY_SCENE_NAME);
    if (scenes.IsInLobby()) SceneController::CacheScene(SceneController::GAME_SCENE_NAME);
  });
}
