#pragma once
// Closes the app properly.

#include "startup/SceneComponent.h"

class QuitSceneComponent : public SceneComponent {
 protected:
  void OnStart() override { Start(Quit()); }

 private:
  engine::Routine Quit();

  engine::Ref<engine::Entity> spinnerHolder_;

  FIELDS(spinnerHolder_)
};
