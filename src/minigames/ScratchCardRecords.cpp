#include "minigames/ScratchCardRecords.h"

#include "foundation/KeyTables.h"
#include "minigames/ScratchCardReplies.h"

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

void RuvurarAredeUnlockedRewardsDto::Deserialize(const Json& data) {
  ReadFitting(data, {{"_currentLevel", currentLevel},
                     {"_ruvurarAredeJackpotLevels", ruvurarAredeJackpotLevels},
                     {"_cashToRetrieveLostItems", cashToRetrieveLostItems},
                     {"_grantedRewards", grantedReward},
                     {"_isAnyRewardGranted", isAnyRewardGranted},
                     {"_allAvailableRewards", allAvailableRewards}});
}

void RuvurarAredeBombCardRemovedResponseDto::Deserialize(const Json& data) {
  ReadFitting(data, {{"_isBombCardRemoved", isBombCardRemoved}});
}

void RuvurarAredeRewardsCollectionDto::Deserialize(const Json& data) {
  ReadFitting(data, {{"_rewardsCollected", rewardsCollected},
                     {"_nextPlayableTimeStamp", nextPlayableTimeStamp},
                     {"_currentLevel", currentLevel},
                     {"_taskProgressionDelta", taskProgressionDelta}});
}
