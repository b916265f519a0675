#pragma once
// Shows the answer to the local player's own rolls and moves before the server has sent it. It is off: every action
// waits for its answer.

#include <string>

#include "foundation/Enums.h"

class GameSimulator {
 public:
  bool IsSimulationOn() const { return false; }
  bool CanSimulateNextUserAction() const { return true; }  // else taps on pawns wait for the server
  std::string PowerupOfPredictedRoll() const { return "-1"; }
};
