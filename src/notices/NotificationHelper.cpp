#include "notices/NotificationHelper.h"

#include "engine/Unicode.h"
#include "foundation/DaruCache.h"
#include "foundation/FixedMap.h"
#include "foundation/Telemetry.h"
#include "localisation/LanguageManager.h"
#include "sdk/DADURController.h"
#include "sdk/NotificationUtils.h"

namespace {

constexpr const char *kChestOpen = "chest_open", *kChestsWait = "chests_waiting_unlock";
constexpr const char *kScratchCards = "scratch_mania_unlock", *kChallengeRewards = "daily_challenge_uncollected_reward";
constexpr const char* kChestChannel = "When Chests are ready";
constexpr std::int64_t kHour = 3'600'000, kDay = 24 * kHour;  // ms

std::string Text(const std::string& token) { return LanguageManager::Instance().GetText(token); }

}  // namespace

void NotificationHelper::QueueRetentionLocalNotifs() {
  const std::int64_t now = engine::Time::LocalNow().ToEpoch();
  std::int64_t at = now + 4 * kHour;
  const int hour = engine::DateTime::FromEpoch(at).hour;
  if (hour >= 22) at += 3 * kHour;  // past midnight
  if (hour >= 22 || hour <= 12) at += 13 * kHour - at % kDay;
  for (int day : {0, 1})
    DADURController::Instance().SetLocalNotification(
        {.DeltaTime = at - now + day * kDay,
         .notificationName = fmt::format("retention_notification_d{}", day),
         .Title = Text("LOCAL_NOTIF_4HOUR"),
         .ActionMessage = Text("LOCAL_NOTIF_4HOUR_ACTION")});
  for (const char* which : {"nextDay", "fourHour"}) Telemetry::CountV2({"local_notif", 1, which, "send"});
}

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

// ---- The small games

void NotificationHelper::QueueHatTrickUnlockNotification(std::int64_t timeRemaining, const std::string& notifName) {
  DADURController::Instance().SetLocalNotification({.DeltaTime = timeRemaining,
                                                    .notificationName = notifName,
                                                    .Title = Text("HAT_TRICK_NEW_USER_LN_DESC"),
                                                    .ActionMessage = Text("HAT_TRICK_REFRESH_LN_DESC"),
                                                    .CustomData = {{"HAT_TRICK", "hat_trick"}},
                                                    .Channel = "Hat Trick"});
  Telemetry::Count({"local_notif", 1, "hat_trick", "send", notifName});
}

void NotificationHelper::DeleteHatTrickUnlockLN(const std::string& notifName) {
  DADURController::Instance().DeleteLocalNotification(notifName);
}

void NotificationHelper::QueueRuvurarAredeUnlockNotification(std::int64_t timeRemaining, const std::string& lnMessage) {
  DADURController::Instance().SetLocalNotification({.DeltaTime = timeRemaining,
                                                    .notificationName = kScratchCards,
                                                    .Title = Text("SCRATCH_MANIA_LN_TITLE"),
                                                    .ActionMessage = Text(lnMessage),
                                                    .CustomData = {{"SCRATCH_MANIA", "ruvurararede"}},
                                                    .Channel = "When scratch Mania is available for playing"});
  Telemetry::Count({"local_notif", 1, kScratchCards, "send"});
}

void NotificationHelper::DeleteRuvurarAredeUnlockLN() {
  DADURController::Instance().DeleteLocalNotification(kScratchCards);
}

void NotificationHelper::QueueDailyChallengeUncollectedRewardsNotification(std::int64_t timeRemaining) {
  DADURController::Instance().SetLocalNotification({.DeltaTime = timeRemaining,
                                                    .notificationName = kChallengeRewards,
                                                    .Title = Text("REWARDS_WAITING_TOKEN"),
                                                    .ActionMessage = Text("DAILY_CHALLENGE_REWARD_TEXT"),
                                                    .CustomData = {{"DAILY_CHALLENGE", "daily_challenges"}},
                                                    .Channel = "Daily Challenge Reset"});
  Telemetry::Count({"local_notif", 1, "daily_challenge_reset", "send"});
}

void NotificationHelper::DeleteDailyChallengeUncollectedRewardNotification() {
  DADURController::Instance().DeleteLocalNotification(kChallengeRewards);
}
