#pragma once
// Steps for points, ranks and extra moves.

#include <cstdint>

#include "actions/IAction.h"
#include "engine/Math.h"

struct WinMeta;

namespace ActionUpdateAllScores {
ActionPtr Create(bool animate, bool isQueueable);
ActionPtr Create(bool animate, int playerIndex, bool isQueueable);  // his alone
}  // namespace ActionUpdateAllScores
namespace ActionUpdateAllRanks {
ActionPtr Create(bool isQueueable);
}

// The first place wears a crown, where ranks have no number.
namespace ActionShowCrownOnRankChange {
ActionPtr Create(int curRank, int newRank, int index);
}

// On the picture of the winner, at the end of a game.
namespace ActionShowCrown {
ActionPtr Create(const WinMeta& winMeta);
}

// The player has earned them.
namespace ActionShowExtraValue {
ActionPtr Create(int userIndex, int extraValue);
}

// The experience for a capture flies from there to the player's base.
namespace ActionXpFlyAnimation {
ActionPtr Create(int killerIndex, const engine::Vec3& position, std::int64_t xp);
}
