#pragma once
// Fits the looks of the game to the device, leads from the first scene to the loading scene, and reads each next scene
// ahead while the player looks around.

#include "foundation/AbstractController.h"

class PreloadController : public AbstractController<PreloadController> {
 public:
  // There is time for it, until something else begins.
  void EnablePreloading();
  void DisablePreloading() { preloadingEnabled_ = false; }
  void OnLoadingSceneStable() { EnablePreloading(); }
  void OnLobbySceneStable() { EnablePreloading(); }
  engine::Event<> PreloadEvent;

  // Of the engine, for the memory of this device.
  static int QualityLevel();

 protected:
  void OnStart() override;

 private:
  void CheckAndCacheNextScene();

  bool preloadingEnabled_ = false;
};
extern template void AbstractController<PreloadController>::Make();
