#pragma once
// What reminds the player of the game while it is closed. Each reminder has a name, under which the later one stays.

#include <cstdint>
#include <string>

namespace NotificationHelper {

void QueueChestUnlockNotification(std::int64_t timeRemaining, const std::string& chestType,
                                  const std::string& chestId);  // ms
void QueueChestWaitingNotification();                           // in a day, at most once a day
void DeleteChestUnlockLN();
void DeleteChestWaitingLN();

}  // namespace NotificationHelper
