#pragma once
// The piggy bank.

#include "foundation/AbstractController.h"

class PiggyController : public AbstractController<PiggyController> {
 public:
  bool IsPiggyFeaturePresent() const;
  bool IsPiggyFull() const;  // as full as it gets at the player's level
};
