#pragma once
// Steps that show the popups of leagues, for those who take part in them. They run as soon as they are submitted.

#include "actions/IAction.h"

struct LeagueResults;

namespace ActionShowLeaguesPopup {
ActionPtr Create();  // his division, or what stands in its place
}
namespace ActionShowLeagueRulesPopup {
ActionPtr Create();  // and all prizes
}
namespace ActionShowLeagueLockedPopup {
ActionPtr Create();  // leagues open at a higher level
}

// ---- What comes by itself in the lobby
namespace ActionShowLeagueResultPopup {
ActionPtr Create(const LeagueResults& leagueResults);
}
namespace ActionShowLeagueUnlockedPopup {
ActionPtr Create(int league);  // his first one
}
