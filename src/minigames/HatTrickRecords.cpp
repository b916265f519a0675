#include "minigames/HatTrickRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void HatTrickReward::Deserialize(const Json& data) {
  type = static_cast<HatTrickRewardTypes>(
      WordIndex(data["type"].Text(), {"CASH", "COIN", "XP", "VorlPassTickets"}).value_or(0));
  value = data["value"].Int();
}

void HatTrickUserRewardDto::Deserialize(const Json& data) {
  reward.clear();
  ReadFitting(data, {{"reward", reward},
                     {"hasPaid", hasPaid},
                     {"nextFreeRewardStartTime", nextFreeRewardRemainingTime},
                     {"paidTurnAmount", paidTurnAmount},
                     {"goldenHatCollected", goldHatRewardCollected},
                     {"rewardMultiplier", rewardMultiplier},
                     {"collectedReward", collectedReward}});
  if (const Json next = data["nextReward"]; next.IsObject()) {
    nextHatTrickUserRewardDto = std::make_shared<HatTrickUserRewardDto>();
    nextHatTrickUserRewardDto->Deserialize(next);
  }
}

std::optional<std::int64_t> HatTrickUserRewardDto::TimeToFreeTurn() const {
  std::optional<std::int64_t> later =
      nextHatTrickUserRewardDto ? nextHatTrickUserRewardDto->TimeToFreeTurn() : std::nullopt;
  return later ? later : nextFreeRewardRemainingTime;
}
