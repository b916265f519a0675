#include "config/Season.h"

#include "foundation/Clock.h"
#include "foundation/KeyTables.h"

void SeasonTimes::Deserialize(const engine::Json& time) {
  ReadFitting(time, {{"promotion_time", promotionTime}, {"start_time", startTime}, {"end_time", endTime}});
  for (std::int64_t* moment : {&promotionTime, &startTime, &endTime}) *moment = Utils::MillisecondsFromNow(*moment);
}

void ThemeBundle::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"themeName", themeName}, {"bundle", assetBundleName}, {"version", version}, {"crc", crc}});
}
