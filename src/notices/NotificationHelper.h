#pragma once
// What reminds the player of the game while it is closed. Each reminder has a name, under which the later one stays.

#include <cstdint>
#include <string>

namespace NotificationHelper {

void QueueRetentionLocalNotifs();  // later today and tomorrow, or both a day later; never at night

void QueueChestUnlockNotification(std::int64_t timeRemaining, const std::string& chestType,
                                  const std::string& chestId);  // ms
void QueueChestWaitingNotification();                           // in a day, at most once a day
void DeleteChestUnlockLN();
void DeleteChestWaitingLN();

// ---- Free turns of the small games, and rewards that nobody has taken; the times are ms.
void QueueHatTrickUnlockNotification(std::int64_t timeRemaining, const std::string& notifName);
void DeleteHatTrickUnlockLN(const std::string& notifName);
void QueueRuvurarAredeUnlockNotification(std::int64_t timeRemaining, const std::string& lnMessage);  // a token
void DeleteRuvurarAredeUnlockLN();
void QueueDailyChallengeUncollectedRewardsNotification(std::int64_t timeRemaining);
void DeleteDailyChallengeUncollectedRewardNotification();

}  // namespace NotificationHelper
