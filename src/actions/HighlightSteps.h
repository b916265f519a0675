#pragma once
// Steps that show what a player can reach.

#include "actions/IAction.h"

namespace ActionStopTileHighlight {
ActionPtr Create();
}
