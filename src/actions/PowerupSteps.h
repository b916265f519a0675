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
