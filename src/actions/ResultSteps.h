#pragma once
// Steps for the end of a game and the next one.

#include <cstdint>
#include <string>
#include <vector>

#include "actions/EffectSteps.h"
#include "foundation/Enums.h"

struct WinMeta;

// The timer is in seconds.
namespace ActionShowGameResultPopup {
ActionPtr Create(const WinMeta& meta, bool isRushMode, bool isGameOver, bool isRematchAvailable, std::int64_t timer,
                 bool justToRefresh);
}

namespace ActionHideGameResultPopup {
ActionPtr Create();
}

// The result may wait until the player has taken the reward of a finished achievement.
namespace ActionStartInGameProgressionAndResultAnimation {
ActionPtr Create(const ActionPtr& actionToRunAfterClaim, bool isQueuable);
}

namespace ActionShowRematchPopup {
ActionPtr Create(const std::vector<std::string>& pids, bool isHost, int autoStartCountDown);  // seconds
ActionPtr Create();  // raises the one that is open
}  // namespace ActionShowRematchPopup

namespace ActionUpdateRematchStatus {
ActionPtr Create(const std::string& pid, RematchStatus status, int autoStartCountDown);
}

namespace ActionShowCrown {
ActionPtr Create(const WinMeta& winMeta);
}
