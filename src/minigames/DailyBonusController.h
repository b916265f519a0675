#pragma once
// The bonus for coming back every day.

#include <cstdint>

#include "foundation/AbstractController.h"

class DailyBonusController : public AbstractController<DailyBonusController> {
 public:
  bool IsInitialized() const { return false; }       // the server has told when the next one is due
  bool IseligibleForBonus() const { return false; }  // now
  std::int64_t TimeToBonus() const { return 0; }     // s
};
