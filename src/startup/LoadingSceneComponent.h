#pragma once
// The root of the loading scene.

#include "startup/SceneComponent.h"

class LoadingSceneComponent : public SceneComponent {
 protected:
  void OnStart() override;
};
