#pragma once
// Notifications that remind the player of the game while it is closed.

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/Json.h"
#include "foundation/Telemetry.h"

struct Notification {
  std::int64_t RepeatPeriod = -1;  // ms; a negative one comes once
  std::int64_t DeltaTime = 0;      // ms from now
  std::string notificationName;    // of two with one name the later one stays
  bool Replace = true;
  std::string Title, ActionMessage;               // in the player's language
  std::map<std::string, std::string> CustomData;  // where a tap leads
  std::optional<StatsRow> statDisplay;            // what the device counts as it shows it
  std::string Channel;                            // "default" when it is empty
};

namespace NotificationUtils {

// The player has tapped one, and comes to what it names.
void handleLN(const engine::Json& customData);
void handlePN(const engine::Json& data);        // a push came while he was here
void handlePNIntent(const engine::Json& data);  // he has tapped one, which has opened the app

// The device's ids of those that are scheduled, by their names.
using Registry = std::map<std::string, int>;

// Takes the id that the name had, or -1, and gives the new one.
int SetLocalNotification(const Notification& notification, int notificationID);
Registry LoadRegisteredNotificationsFromCache();
void SaveNotificationToCache(const Registry& data);

}  // namespace NotificationUtils
