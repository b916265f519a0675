#pragma once
// The root of every scene: what the back key does there.

#include "engine/Component.h"

class SceneComponent : public engine::Component {
 protected:
  // When there is no popup to close. Tells whether the scene has handled it.
  virtual bool OnKeyBack() { return false; }
  void OnFrame() override;  // overrides call it
};
