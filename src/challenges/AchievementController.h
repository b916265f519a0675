#pragma once
// The achievements of the player.

#include "foundation/AbstractController.h"

class AchievementController : public AbstractController<AchievementController> {
 public:
  bool IsAchievementRunning() const { return false; }
  int GetClaimableTaskCount() const { return 0; }  // whose reward waits
};
