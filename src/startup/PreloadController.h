#pragma once
// Leads from the first scene to the loading scene.

#include "foundation/AbstractController.h"

class PreloadController : public AbstractController<PreloadController> {
 protected:
  void OnStart() override;
};
