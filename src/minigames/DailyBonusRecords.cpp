#include "minigames/DailyBonusRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void ProgressiveDailyBonusMeta::Deserialize(const Json& data) {
  OrderedMap<std::string, Json> days;
  ReadFitting(data, {{"currentDay", CurrentDay}, {"config", days}});
  for (const auto& [key, day] : days) {
    const std::optional<int> which = WholeNumber(key);
    if (!which || !day.IsObject()) continue;
    ProgressiveDBDay& reward = RewardData[*which];
    ReadFitting(day, {{"coins", reward.Coins}, {"gems", reward.Cash}, {"xp", reward.Xp}});
    reward.Doubleup = data.At({"doubleup", key}).Bool();
  }
}

void ClaimDailyBonusResponse::Deserialize(const Json& data) {
  ReadFitting(data, {{"progressiveDailyBonusData", progressiveDbData}});
}
