#pragma once
// The root of every scene: what the back key does there. It closes the top popup; while the app asks whether to quit,
// it quits.

#include "engine/Component.h"

class SceneComponent : public engine::Component {
 protected:
  // When there was no popup to close. Tells whether the scene has handled it.
  virtual bool OnKeyBack() { return false; }
  void OnFrame() override;  // overrides call it
};
