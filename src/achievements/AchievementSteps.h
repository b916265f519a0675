#pragma once
// Steps of the achievements. Those without another word run as soon as they are submitted.

#include <cstdint>
#include <string>

#include "actions/IAction.h"
#include "engine/Event.h"

namespace engine {
class Entity;
}

// ---- News of a task

// A toast, in its turn. It tells which part of the next star's target was crossed, 1 for a star that can be claimed.
namespace ActionShowAchievementNotif {
ActionPtr Create(const std::string& taskID, float percentage);
}

// ---- A claimed star. These wait for their turn, and call once they are over, also when they are cut short.

// Comes up in the middle, above the popup, and flies to its place on the card.
namespace ActionClaimAchievmentRewardAnimation {
ActionPtr Create(const engine::Ref<engine::Entity>& medal, const engine::Ref<engine::Entity>& place, int stars,
                 const engine::Callback<>& onLanded);
}
// Its reward, which is in the player's balance by now.
namespace ActionFlyAchievmentRewardToHud {
ActionPtr Create(const engine::Ref<engine::Entity>& card, std::int64_t coins, std::int64_t cash, std::int64_t xp,
                 const engine::Callback<>& onArrived);
}

// ---- The task over the board

// For the game that begins; hides it where there is none.
namespace ActionShowInGameAchievementProgression {
ActionPtr Create();
}
namespace ActionUpdateInGameAchievementProgression {
ActionPtr Create(const std::string& taskId, int progression);
}
// What waits until its chest is empty, or until it is known that none comes.
namespace ActionRunQueuedActionAfterChestUnlockPopup {
ActionPtr Create();
}
