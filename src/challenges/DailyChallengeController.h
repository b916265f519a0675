#pragma once
// Today's tasks.

#include "foundation/AbstractController.h"

class DailyChallengeController : public AbstractController<DailyChallengeController> {
 public:
  int unlockLevel = 4;  // of the player
};
