#include "engagement/NotificationHelper.h"

#include "engine/Unicode.h"
#include "foundation/DaruCache.h"
#include "foundation/FixedMap.h"
#include "foundation/Telemetry.h"
#include "localisation/LanguageManager.h"
#include "sdk/DADURController.h"
#include "sdk/NotificationUtils.h"

namespace {

constexpr const char *kChestOpen = "chest_open", *kChestsWait = "chests_waiting_unlock";
constexpr const char* kChestChannel = "When Chests are ready";
constexpr std::int64_t kDay = 86'400'000;  // ms

std::string Text(const std::string& token) { return LanguageManager::Instance().GetText(token); }

}  // namespace

void NotificationHelper::QueueChestUnlockNotification(std::int64_t timeRemaining, const std::string& chestType,
                                                      const std::string& chestId) {
  static constexpr FixedMap<std::string_view, const char*, 3> texts{
      {{{"gold", "OPEN_GOLDCHEST_TOKEN"}, {"silver", "OPEN_SILVERCHEST_TOKEN"}, {"bronze", "OPEN_BRONZECHEST_TOKEN"}}}};
  const char* const* token = texts.Find(engine::Unicode::Lower(chestType));
  DADURController::Instance().SetLocalNotification(
      {.DeltaTime = timeRemaining,
       .notificationName = kChestOpen,
       .Title = Text("CHEST_UNLOCK_TOKEN"),
       .ActionMessage = token ? Text(*token) : fmt::format("Open your {} CHEST now! & Check what's inside", chestType),
       .Channel = kChestChannel});
  Telemetry::Count({"local_notif", 1, kChestOpen, "send", chestId});
}

void NotificationHelper::QueueChestWaitingNotification() {
  const std::int64_t now = engine::Time::LocalNow().ToEpoch();
  if (DaruCache::LastChestWaitingNotification().ToEpoch() + kDay >= now) return;
  DaruCache::SetLastChestWaitingNotification(engine::DateTime::FromEpoch(now));
  DADURController::Instance().SetLocalNotification({.DeltaTime = kDay,
                                                    .notificationName = kChestsWait,
                                                    .Title = Text("CHEST_WAITING_TOKEN"),
                                                    .ActionMessage = Text("CHEST_AVAILABLE_UNLOCK_TOKEN"),
                                                    .Channel = kChestChannel});
  Telemetry::Count({"local_notif", 1, kChestsWait, "send"});
}

void NotificationHelper::DeleteChestUnlockLN() { DADURController::Instance().DeleteLocalNotification(kChestOpen); }

void NotificationHelper::DeleteChestWaitingLN() {
  DADURController::Instance().DeleteLocalNotification(kChestsWait);
  DaruCache::SetLastChestWaitingNotification({});
}
