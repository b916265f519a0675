#include "challenges/QuestController.h"

#include "config/JsonConfigurations.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"

std::optional<QuestController::Event> QuestController::GetEventData() const {
  const engine::Json& events = JsonConfigurations::Instance().Get(JsonConfig::Events)["events"];
  const std::int64_t now = Utils::MillisecondsNow();
  for (const auto& [id, event] : events.Members()) {
    const std::int64_t from = event["promotion_start_date"].Int64(), to = event["end_date"].Int64();
    if (now < from || now >= to) continue;
    const engine::Json assets = event["assets"];
    return Event{std::string(id),
                 {.assetBundleName = assets["unityBundleName"].Text(),
                  .version = static_cast<std::uint32_t>(assets["unityBundleVersion"].Int()),
                  .crc = static_cast<std::uint32_t>(assets["crc"].Int64())},
                 from,
                 to};
  }
  return std::nullopt;
}

std::string QuestController::GetEventId() const {
  const std::optional<Event> event = GetEventData();
  return event ? event->id : "";
}

bool QuestController::CanShowEventRedDot() const {
  return IsQuestRunning() && GetEventId() != DaruCache::LastSeenEventId();
}

void QuestController::FireStatsForEventNotRunning() const {
  Telemetry::Count({"debug", 1, "quest_debug", "no_asset", GetEventId()});
}
