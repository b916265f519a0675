#pragma once
// Steps that explain what has happened on the board.

#include "actions/CenterNotifType.h"
#include "actions/IAction.h"

namespace ActionShowParcheesiNotif {
ActionPtr Create(CenterNotifType type, int playerIndex, int killedIndex, int teamMateIndex);
}
