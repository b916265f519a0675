#pragma once
// Steps that follow players who sit down, leave, stand up or are replaced.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

// One player's seat, base and pawns.
namespace ActionAddPlayerToGame {
ActionPtr Create(const std::string& pid, int index);
}
// Somebody has sat down, perhaps the local player. Queued for the host while the local player has no seat.
namespace ActionPlayerJoin {
ActionPtr Create(const std::string& userId, const std::string& hostId, int index);
}
namespace ActionPlayerLeave {
ActionPtr Create(const std::string& pid, int index);
}
// The next player is -1 for none.
namespace ActionStandup {
ActionPtr Create(int userIndex, int nextIndex, const std::string& userId);
}
// An empty seat: nothing of it is shown.
namespace ActionPlayerCleanUp {
ActionPtr Create(int index);
}
// A used seat, without what the last game left on it.
namespace ActionPlayerCleanUpPartial {
ActionPtr Create(int index);
}
// His pawns go, at the end of the game.
namespace ActionHidePlayer {
ActionPtr Create(int playerIndex);
}
// A computer player goes on with the pawns of the one who left.
namespace ActionReplaceUserinBoard {
ActionPtr Create(const std::string& newPid, const std::string& oldPid);
}
// Asks whether a computer player may replace the partner; after that many milliseconds it may.
namespace ActionShowReplaceWithBotPopup {
ActionPtr Create(std::int64_t timer);
}
// Takes the local player out of the game.
namespace ActionCheckAndForceKickUser {
ActionPtr create(bool gotoLobby = true);
}
