#pragma once
// The root of the game scene: the back key opens the game's menu.

#include "startup/SceneComponent.h"

class ComponentHolder;

class GameComponent : public SceneComponent {
 protected:
  bool OnKeyBack() override;
  void OnFrame() override;

 private:
  engine::Ref<ComponentHolder> holder_;

  FIELDS(holder_)
};
