#include "minigames/DailyBonusRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void ProgressiveDailyBonusMeta::Deserialize(const Json& data) {
  auto number = [](const Json& from) { return from.IsNumber() ? from.Int64() : 0; };
  CurrentDay = static_cast<int>(number(data["currentDay"]));
  OrderedMap<std::string, Json> days;
  ReadFitting(data, {{"config", days}});
  for (const auto& [key, day] : days) {
    const std::optional<int> which = WholeNumber(key);
    if (!which || !day.IsObject()) continue;
    RewardData[*which] = {data.At({"doubleup", key}).Bool(), number(day["coins"]),
                          static_cast<int>(number(day["gems"])), static_cast<int>(number(day["xp"]))};
  }
}

void ClaimDailyBonusResponse::Deserialize(const Json& data) {
  ReadFitting(data, {{"progressiveDailyBonusData", progressiveDbData}});
}
