#include "challenges/QuestController.h"

#include "config/AssetController.h"
#include "config/ConfigurationController.h"
#include "config/JsonConfigurations.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"

template void AbstractController<QuestController>::Make();

namespace {

using Event = QuestController::Event;

Event Read(std::string_view id, const engine::Json& data, const engine::Json& rewards) {
  const engine::Json assets = data["assets"];
  Event event{.id = std::string(id),
              .looks = {.assetBundleName = assets["unityBundleName"].Text(),
                        .version = static_cast<std::uint32_t>(assets["unityBundleVersion"].Int()),
                        .crc = static_cast<std::uint32_t>(assets["crc"].Int64())},
              .promotionTime = data["promotion_start_date"].Int64(),
              .startTime = data["start_date"].Int64(),
              .endTime = data["end_date"].Int64()};
  for (const auto& [number, day] : data["Milestones"].Members()) {
    const engine::Json reward = rewards[day["rewards"].Text()];
    if (reward.Has("dice"))
      event.dice.push_back(reward["dice"].Text());
    else if (reward.Has("frame"))
      event.frames.push_back(reward["frame"].Text());
  }
  return event;
}

}  // namespace

void QuestController::Initialize() {
  const auto read = [this](const engine::Json& config) {
    std::vector<Event> events;
    for (const auto& [id, data] : config["events"].Members()) events.push_back(Read(id, data, config["rewards"]));
    events_ = std::move(events);
  };
  JsonConfigurations::Instance().Read(JsonConfig::Events, {this, read});
}

std::optional<Event> QuestController::Find(std::int64_t Event::*from, std::int64_t Event::*to) const {
  const std::int64_t now = Utils::MillisecondsNow();
  const auto found = std::ranges::find_if(events_, [&](const Event& one) { return now >= one.*from && now < one.*to; });
  return found == events_.end() ? std::nullopt : std::optional(*found);
}

std::vector<std::string> Event::GetAssetBundlesUsed() const {
  const ConfigurationController& all = ConfigurationController::Instance();
  std::vector<std::string> names;
  for (const std::string& id : dice) {
    const DiceInfo& one = all.DiceConfiguration().GetDiceInfo(id);
    names.insert(names.end(), {one.assetBundleName, one.inventoryImageName});
  }
  for (const std::string& id : frames) names.push_back(all.FrameConfiguration().GetFrameInfo(id).AssetBundleName);
  return names;
}

std::optional<Event> QuestController::CurrentEventData() const { return Find(&Event::startTime, &Event::endTime); }
std::optional<Event> QuestController::FutureEventData() const { return Find(&Event::promotionTime, &Event::startTime); }

std::optional<Event> QuestController::GetEventData() const {
  const std::optional<Event> current = CurrentEventData();
  return current ? current : FutureEventData();
}

std::string QuestController::GetEventId() const {
  const std::optional<Event> event = GetEventData();
  return event ? event->id : "";
}

bool QuestController::CanShowEventRedDot() const {
  return IsQuestRunning() && GetEventId() != DaruCache::LastSeenEventId();
}

void QuestController::FireStatsForEventNotRunning() const {
  const AssetController& assets = AssetController::Instance();
  const std::string missing = CurrentEventData()  ? assets.GetCurrentEventAssetsUnavailable()
                              : FutureEventData() ? assets.GetFutureEventAssetsUnavailable()
                                                  : "DEFAULT";
  const std::string id = GetEventId();
  Telemetry::Count({"debug", 1, "quest_debug", "no_asset", id.empty() ? "NULL" : id, missing});
}
