#pragma once
// Steps for power-ups.

#include "actions/IAction.h"

namespace ActionEnablePowerup {
ActionPtr Create(int index);
}
namespace ActionResetPowerUpHighlight {
ActionPtr Create();
}
namespace ActionShowPowerupHelpPopup {
ActionPtr Create();
}
