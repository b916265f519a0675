#include "store/StoreDailyDeals.h"

#include "foundation/Constants.h"
#include "foundation/KeyTables.h"

void StoreDailyDealsModel::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"TR", timeRemaining}, {"RE", reward}, {"rewardsGrant", rewardsGranted}});
  if (data.Has("DUR")) seasonDuration = data["DUR"].Double() / TIME_IN_MILLISECONDS::HOUR;
}
