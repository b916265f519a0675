#pragma once
// Steps of the loading scene; without it they do nothing.

#include "actions/IAction.h"

namespace UpdateLoginProgressAction {
ActionPtr Create(float percentageToAdd);  // a part of the bar, 0 to 1
}
