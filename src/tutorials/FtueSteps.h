#pragma once
// Steps of the tutorials that lead a new player on the board.

#include <string>

#include "actions/IAction.h"
#include "engine/Math.h"

// It begins with the local player's turn.
namespace ActionStartFTUE {
ActionPtr Create(int index);
}
// To its next state. `container` is where the choice over a pawn stands.
namespace ActionProcessFtueFlow {
ActionPtr Create(int index, const std::string& from);
ActionPtr Create(int index, const engine::Vec3& container, const std::string& from);
}  // namespace ActionProcessFtueFlow
namespace ActionHideFTUE {
ActionPtr Create(bool reconnected = false, bool isEndingGame = false);
}

// Where the pawns wait, in games with one die. A tap leads on.
namespace ActionShowPawnFTUE {
ActionPtr Create();
}

// The local player's buttons to talk, which stay away while he is led.
namespace ActionToggleSeatForFTUE {
ActionPtr Create(bool isShown);
}

// The hints beside the cells that a pawn reaches, for the first time. Why they go is counted.
namespace ActionShowPawnActiveHintsFTUE {
ActionPtr Create(int playerIndex, bool isShow, const std::string& removeReason);
}
// Where those hints can be switched off, once they have been seen.
namespace ActionShowTurnOffHintsFTUE {
ActionPtr Create(bool isShow);
}
