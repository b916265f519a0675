#pragma once
// Steps that set the table up and keep its seats in step with the room.

#include "actions/IAction.h"

// Why the board is set up.
enum class ActionInitializeBoardSource : int {
  UNKNOWN,
  BOARD_SELF,  // the game scene has just started
  PLAYER_JOIN,
  RECONNECT_ACK,
  REINITIALIZE_ACK,
  REMATCH_ACK,
};

namespace ActionInitializeBoard {
ActionPtr Create(ActionInitializeBoardSource source);
}
