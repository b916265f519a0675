#pragma once
// Steps for points and ranks.

#include "actions/IAction.h"

namespace ActionUpdateAllScores {
ActionPtr Create(bool animate, bool isQueueable);
}
namespace ActionUpdateAllRanks {
ActionPtr Create(bool isQueueable);
}
