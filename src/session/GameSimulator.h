#pragma once
// Shows the answer to the local player's own rolls and moves before the server has sent it. It is off: every action
// waits for its answer.

#include <string>

#include "foundation/Enums.h"

class GameSimulator {
 public:
  bool IsSimulationOn() const { return false; }
  std::string PowerupOfPredictedRoll() const { return "-1"; }
};
