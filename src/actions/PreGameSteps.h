#pragma once
// Steps for private tables, and for the layer in front of a board that waits for its players.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

// Shows the layer that goes with the room; none when it does not wait for players, whatever is asked.
namespace ActionShow2v2PreGameStart {
ActionPtr Create(bool show);
}
// ---- One of its layers: a team game that looks for its players; a partner to invite; a private table.
namespace ActionShowWaitingLayer {
ActionPtr Create(bool show);
}
namespace ActionShow2v2ShareAndInvite {
ActionPtr Create(bool show);
}
namespace ActionShowAndFillInviteLayerPrivateTable {
ActionPtr Create(bool show);
}

// ---- Popups of private tables

// For a player who has a code.
namespace ActionOpenCodeEntryPopup {
ActionPtr Create();
}
// The private table can't be entered.
namespace ActionOnPrivateTableError {
ActionPtr Create(bool firePopup);
}
// Over the board.
namespace ActionJoinPrivateTable {
ActionPtr Create(bool isHost, const std::string& privateKey, std::int64_t betAmount);
}
