#pragma once
// Reminders for a player who is away. Each row of ReminderTable.h is an operation that takes the time from now in ms
// and what the row asks for: QueueMiniEventStartNotification(timeRemaining, miniEventName). Texts are in the language
// of the moment.

#include <cstdint>
#include <string>

namespace NotificationHelper {

#define OWN_REMINDER(...)
#define REMINDER(operation, ...)                                                                            \
  void operation(std::int64_t timeRemaining, const std::string& first = "", const std::string& second = "", \
                 const std::string& third = "");
#define FORGET(operation, name) void operation();
#include "notices/ReminderTable.h"

void QueueRetentionLocalNotifs();                             // later today and tomorrow, or both a day later
void QueueDailyLoginBonusNotification(int secondsRemaining);  // until the bonus is ready; the day after
void QueueChestUnlockNotification(std::int64_t timeRemaining, const std::string& chestType, const std::string& chestId);
void QueueChestWaitingNotification();  // in a day, at most once a day
void DeleteChestWaitingLN();
void DeleteHatTrickUnlockLN(const std::string& notifName);
void DeleteAdsMilestoneUnlockLN(const std::string& notifName);

}  // namespace NotificationHelper
