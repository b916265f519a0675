#pragma once
// Steps that show the popups of leagues, for those who take part in them. They run as soon as they are submitted.

#include <cstdint>
#include <optional>
#include <vector>

#include "actions/IAction.h"
#include "leagues/LeagueRecords.h"

namespace ActionShowLeaguesPopup {
ActionPtr Create();  // his division, or what stands in its place
}
namespace ActionShowLeagueRulesPopup {
ActionPtr Create();  // and all prizes
}
namespace ActionShowLeagueLockedPopup {
ActionPtr Create();  // leagues open at a higher level
}

// ---- That popup with what is handed over, until the next news of the league. Times are s since 1970.
namespace ActionShowLeagueAssignedPopup {
ActionPtr Create(int leagueId);
}
namespace ActionShowLeagueCooldownPopup {
ActionPtr Create(int league, bool wasUserActive, const LeaguePlayerInfo& playerInfo, std::int64_t cooldownEndTimer);
}
namespace ActionShowLeagueLoadingPopup {
ActionPtr Create();
}
namespace ShowLeaguePopupAction {
ActionPtr Create(const std::vector<LeaguePlayerInfo>& playerInfos, int promotionIndex, int demotionIndex,
                 std::int64_t seasonEndTimer, const LeagueDef& currentDef,
                 const std::optional<LeagueDef>& nextDef);  // none above the top league; only in the lobby
}

// ---- What comes by itself in the lobby
namespace ActionShowLeagueResultPopup {
ActionPtr Create(const LeagueResults& leagueResults);
}
namespace ActionShowLeagueUnlockedPopup {
ActionPtr Create(int league);  // his first one
}
