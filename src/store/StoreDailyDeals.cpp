#include "store/StoreDailyDeals.h"

#include "foundation/KeyTables.h"

void StoreDailyDealsModel::Deserialize(const engine::Json& data) {
  constexpr double hour = 3600000;  // ms
  ReadFitting(data, {{"TR", timeRemaining}, {"RE", reward}, {"rewardsGrant", rewardsGranted}});
  if (data.Has("DUR")) seasonDuration = data["DUR"].Double() / hour;
}
