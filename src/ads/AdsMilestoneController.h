#pragma once
// Rewards for a number of watched ads.

#include "foundation/AbstractController.h"

class AdsMilestoneController : public AbstractController<AdsMilestoneController> {
 public:
  // Then its button takes the place of the one for a single ad.
  bool isEligibleForFeature() const { return false; }
};
