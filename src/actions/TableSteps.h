#pragma once
// Steps that set the table up and start the game on it.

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

// A new board with all who sit at it.
namespace ActionInitializeBoard {
ActionPtr Create(ActionInitializeBoardSource source);
}
// A game that begins now, or that is shown again.
namespace ActionStartGame {
ActionPtr Create(bool gameStart, bool canReset, bool reconnected);
}
