#pragma once
// Steps that show the popups of boards. They run as soon as they are submitted. Types are those of LeaderboardType.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

namespace ActionShowLeaderboards {
ActionPtr Create(const std::string& type);  // that board, beside the others; or the league while there are none
}
namespace ActionShowLeaderboardSelection {
ActionPtr Create();  // the choice between them
}
namespace ActionShowLeaderboardLockedPopup {
ActionPtr Create(int level, std::int64_t reward);  // they open at that level; the most that can be won there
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
