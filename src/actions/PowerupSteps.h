#pragma once
// Steps for power-ups.

#include "actions/IAction.h"

namespace ActionEnablePowerup {
ActionPtr Create(int index);
}
namespace ActionUpdatePowerUp {
ActionPtr Create(int userIndex, int powerUpCashLeft, int powerUpCount);
}
namespace ActionResetPowerUpHighlight {
ActionPtr Create();
}
namespace ActionShowPowerupHelpPopup {
ActionPtr Create();
}

// What the power-up control shows: how many are left, and the price of the next. A negative one changes no text.
namespace ActionUpdatePowerUpStateV2 {
ActionPtr Create(int powerUpCountLeft, int nextPowerUpCash);
}

// A new game: power-ups may be used again.
namespace ActionResetPowerUpStateV2 {
ActionPtr Create();
}

// Tells the local player why another throw could pay, while he still may have one.
namespace ActionUpdateReRollTimerAndShowNudge {
ActionPtr create(int nudgeId, float timer);  // seconds
}
