#pragma once
// Leads from the first scene to the loading scene, and reads each next scene ahead while the player looks around.

#include "foundation/AbstractController.h"

class PreloadController : public AbstractController<PreloadController> {
 public:
  static void OnLoadingSceneStable() { CacheNextScene(); }
  static void OnLobbySceneStable() { CacheNextScene(); }

 protected:
  void OnStart() override;

 private:
  static void CacheNextScene();
};
