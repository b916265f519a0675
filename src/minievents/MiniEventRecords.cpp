#include "minievents/MiniEventRecords.h"

#include "foundation/Clock.h"
#include "foundation/KeyTables.h"

using engine::Json;

void MiniEventBoostData::Deserialize(const Json& data) {
  ReadFitting(data, {{"isBoosted", isBoosted},
                     {"boostMultiplier", adBoostMultiplier},
                     {"boosterTimerInSec", boosterTimerInSec},
                     {"adsBoosterThreshold", adsBoosterThreshold},
                     {"cashBoosterThreshold", cashBoosterThreshold},
                     {"cashCost", cashCost},
                     {"adBoosterUseCount", adBoosterUseCount},
                     {"cashBoosterUseCount", cashBoosterUseCount}});
  boostEndTime = Utils::MillisecondsFromNow(data["boostStartTimestamp"].Int64());
}

void MiniEventTaskData::Deserialize(const Json& data) {
  ReadFitting(data, {{"id", id}, {"point", point}, {"taskNames", taskName}});
}

void MiniEventBonusTaskData::Deserialize(const Json& data) {
  ReadFitting(
      data, {{"doubleApplicable", doubleApplicable}, {"bonusPoints", bonusPoints}, {"bonusAdsPerDay", bonusAdsPerDay}});
}

static MiniEventReward::RewardType RewardTypeOf(const Json& data) {
  return static_cast<MiniEventReward::RewardType>(
      WordIndex(data["type"].Text(), {"cash", "coins", "chest", "common", "rare", "epic"})
          .value_or(MiniEventReward::none));
}

void MiniEventReward::Deserialize(const Json& data) {
  type = RewardTypeOf(data);
  ReadFitting(data, {{"quantity", quantity}, {"point", point}});
}

void MiniEventFinalReward::Deserialize(const Json& data) {
  type = RewardTypeOf(data) == MiniEventReward::chest ? MiniEventReward::chest : MiniEventReward::none;
  ReadFitting(data, {{"name", name}, {"point", point}, {"rewards", rewards}});
}

void MiniEventsData::Deserialize(const Json& data) {
  ReadFitting(data, {{"eventId", eventId}, {"state", state}, {"theme", theme}});
  if (state > MiniEventsState::Started || state < MiniEventsState::Buffer) return;
  ReadFitting(data, {{"time", static_cast<SeasonTimes&>(*this)}});
  if (state == MiniEventsState::Buffer) return;
  ReadFitting(data, {{"autoUnlock", isAutoUnlock}});
  if (state == MiniEventsState::Promotion) return;
  ReadFitting(data, {{"eventUnlocked", isUnlocked},
                     {"milestone", MilestoneProgression},
                     {"booster", boostData},
                     {"finalRewardCollected", isChestCollected},
                     {"tasks", taskData},
                     {"bonusTask", bonusTaskData},
                     {"currentMilestone", CurrentMilestone},
                     {"collectedMilestone", CollectedMilestone},
                     {"rewards", Rewards},
                     {"finalReward", FinalReward},
                     {"bonusAdTaskLimit", bonusAdTaskLimit},
                     {"bonusAdTaskCompleted", bonusAdTaskCompleted}});
  if (isChestCollected) state = MiniEventsState::Ended;
}

std::optional<MiniEventsData> ParseMiniEvents(const Json& document) {
  const Json data = document["miniEventsData"];
  if (!data.IsObject() || !data.Has("theme")) return std::nullopt;
  MiniEventsData made;
  made.Deserialize(data);
  return made;
}
