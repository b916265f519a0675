#pragma once
// Today's tasks.

#include "challenges/DailyChallengeData.h"
#include "foundation/AbstractController.h"

class DailyChallengeController : public AbstractController<DailyChallengeController> {
 public:
  DailyChallengeData Data;
  int unlockLevel = 4;  // of the player

  int RewardsAvailableToCollect() const;
  bool ShownNewTaskNotifForToday() const;  // there are new ones that he hasn't seen
};
extern template void AbstractController<DailyChallengeController>::Make();
