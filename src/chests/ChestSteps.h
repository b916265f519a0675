#pragma once
// Steps that show chests. They run as soon as they are submitted.

#include "actions/IAction.h"
#include "chests/Rewards.h"
#include "minigames/DiceLandRecords.h"

// Opens a granted chest on the screen.
namespace ActionOpenChestReward {
ActionPtr Create(ChestReward reward, bool openFast = false, const std::string& src = "",
                 const DiceLandDeltaProgress& diceLand = {});
}

// Shows what may be in the chest of that slot, and how it can be opened.
namespace ActionShowChestPopup {
ActionPtr Create(const std::string& slotIndex);
}

// The picture of a chest flies to its place in the lobby, which it then fills.
namespace ActionMoveChestAnimation {
ActionPtr Create(const engine::Ref<engine::Entity>& objectToMove,
                 const engine::Ref<engine::Entity>& gameObjectLocationToMoveTo,
                 const engine::Callback<>& actionToExecutePostAnim = {});
}
