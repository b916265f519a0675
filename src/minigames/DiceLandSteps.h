#pragma once
// Steps of dice land.

#include "actions/IAction.h"

namespace ActionOpenDiceLandPopup {
ActionPtr Create();  // in its turn
}
