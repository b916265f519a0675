#include "minigames/ScratchCardRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void RuvurarAredeUserRewardDto::Deserialize(const Json& data) {
  rewardType = static_cast<RewardTypes>(
      WordIndex(data["reward"].Text(), {"CASH", "COIN", "XP", "BOMB", "VorlPassTickets"}).value_or(CASH));
  rewardAmount = data["rewardAmount"].Int();
}

void RuvurarAredeUserDataDto::Deserialize(const Json& data) {
  ReadFitting(data, {{"_currentLevel", currentLevel},
                     {"_maxLevel", maxLevel},
                     {"_nextPlayableTimeStamp", nextPlayableTimeStamp},
                     {"_ruvurarAredeJackpotLevels", ruvurarAredeJackpotLevels},
                     {"_cashToRetrieveLostItems", cashToRetrieveLostItems},
                     {"_allRewardsTillNow", allRewardsTillNow},
                     {"_minimumLevelRequiredToPlay", minLevelRequiredToUnlock},
                     {"_ruvurarAredeTimeBufferInHrs", ruvurarAredeTimeBuffer},
                     {"_isAPaidUser", isAPaidUser}});
}
