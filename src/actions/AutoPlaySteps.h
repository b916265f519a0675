#pragma once
// Steps for players whom the server plays for.

#include "actions/IAction.h"

namespace ActionAutoBot {
ActionPtr Create(int userIndex, bool autoBotOn);
}
