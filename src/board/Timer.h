#pragma once
// The clock of a rush game.

#include <cstdint>

#include "engine/Component.h"

class Timer : public engine::Component {
 public:
  void EnableTimer();
  void DisableTimer();
  // Milliseconds; below each of the two critical times it warns.
  void StartTimer(std::int64_t gameTime, std::int64_t criticalTime1, std::int64_t criticalTime2, bool startGame);

 private:
  FIELDS()
};
