#pragma once
// Steps that show something to collect. They run as soon as they are submitted.

#include "actions/IAction.h"
#include "engine/Event.h"
#include "foundation/Enums.h"

// Dice turn, emojis play. `viewName` is that of the pack, or the id of a single emoji. Whoever can make the thing of
// its fragments says how; the preview then offers it.
namespace ActionShowAssetPreviewPopup {
ActionPtr Create(const std::string& viewName, InventoryCardType type, const engine::Callback<>& claim,
                 const std::string& source);
}

// A board that the player has just got, and can put into use there.
namespace ActionShowBoardRewardPopup {
ActionPtr Create(const std::string& packageId, const std::string& assetId);
}
