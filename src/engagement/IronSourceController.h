#pragma once
// The service that finds an ad to show.

#include "foundation/AbstractController.h"

class IronSourceController : public AbstractController<IronSourceController> {
 public:
  std::string ShowingRewardedPlacement;  // where the video that is being watched was asked for; empty without one
  bool IsRewardedVideoBeingPlayed() const { return !ShowingRewardedPlacement.empty(); }
};
