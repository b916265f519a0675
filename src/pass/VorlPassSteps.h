#pragma once
// Steps that show the season pass. They run as soon as they are submitted.

#include <string>

#include "actions/IAction.h"

// The pass itself, while a season runs.
namespace ActionShowVorlPassUI {
ActionPtr Create();
}
// The gold pass, and who offers it.
namespace ActionShowVorlPassPurchasePopup {
ActionPtr Create(const std::string& calledFrom);
}
// What earns points.
namespace ActionShowVorlPassInfoPopup {
ActionPtr Create();
}

// ---- What comes by itself in the lobby
namespace ActionShowUncollectedRewardPopup {
ActionPtr Create();  // what the last season still owes him
}
namespace ActionShowGoldPassNewSeasonPopup {
ActionPtr Create();
}
namespace ActionShowGoldPassValuePopup {
ActionPtr Create();
}
