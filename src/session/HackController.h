#pragma once
// What the session asks the app's own server directly, without a message.

#include <map>
#include <vector>

#include "rules/CellIdentifier.h"

namespace HackController {

// By value of the die, where each pawn of the local player would come; -999 where it can't go.
std::map<int, std::vector<CellIdentifier>> GetPowerupHelpQuery();

}  // namespace HackController
