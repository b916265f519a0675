#pragma once
#include "protocol/Wire.h"

struct DiceLandProgress {
  int currentLevel = 0, currentMilestone = 0, levelsCompleted = 0, levelRewardCollected = 0;

  void Deserialize(const engine::Json& data) {
    ReadPresent(data, {{"currentLevel", currentLevel},
                       {"currentMilestone", currentMilestone},
                       {"levelsCompleted", levelsCompleted},
                       {"levelRewardCollected", levelRewardCollected}});
  }
};
