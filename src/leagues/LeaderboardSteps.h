#pragma once
// Steps that show the popups of boards. They run as soon as they are submitted. Types are those of LeaderboardType.

#include <string>

#include "actions/IAction.h"

namespace ActionShowLeaderboards {
ActionPtr Create(const std::string& type);  // that board, beside the others; or the league while there are none
}
namespace ActionShowLeaderboardRulesPopup {
ActionPtr Create(const std::string& type);
}
namespace ActionShowLeaderboardPrizes {
ActionPtr Create();  // what the ranks of a country win
}

// ---- What comes by itself in the lobby
namespace ActionShowLbResultPopup {
ActionPtr Create(const std::string& popupType);  // how the last period came out there
}
namespace ActionShowLeaderboardRankChange {
ActionPtr Create();  // he has overtaken a friend
}
