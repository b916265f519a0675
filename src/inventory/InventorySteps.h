#pragma once
// Steps that show the inventory and what has come into it. They run as soon as they are submitted.

#include "actions/IAction.h"
#include "foundation/Enums.h"

// Opens the inventory at the tab of that kind of things.
namespace ActionShowInventoryPopup {
ActionPtr Create(InventoryCardType type);
int Popup();  // players without boards have one of their own
}  // namespace ActionShowInventoryPopup

// The player has got something new.
namespace ActionShowCongratulations {
ActionPtr Create(InventoryCardType type, const std::string& assetId);
}

// A configuration has been loaded; its items have an order.
namespace ActionConfigLoaded {
ActionPtr Create(ConfigType type);
}
