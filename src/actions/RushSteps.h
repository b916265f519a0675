#pragma once
// Steps for points, ranks and extra moves.

#include "actions/IAction.h"

namespace ActionUpdateAllScores {
ActionPtr Create(bool animate, bool isQueueable);
}
namespace ActionUpdateAllRanks {
ActionPtr Create(bool isQueueable);
}

// The player has earned them.
namespace ActionShowExtraValue {
ActionPtr Create(int userIndex, int extraValue);
}
