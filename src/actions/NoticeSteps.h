#pragma once
// Steps that explain what has happened on the board.

#include "actions/CenterNotifType.h"
#include "actions/IAction.h"

namespace ActionShowParcheesiNotif {
inline constexpr const char* PairBreakTold = "PAIR_BREAK_TOLD";  // on the blackboard, until the next roll
ActionPtr Create(CenterNotifType type, int playerIndex, int killedIndex, int teamMateIndex);
}  // namespace ActionShowParcheesiNotif
