#pragma once
// The door to notifications that the device shows at their time. Those that are still to come are known, over restarts.

#include <optional>
#include <string>
#include <vector>

#include "engine/Fields.h"
#include "engine/Notifications.h"
#include "engine/Time.h"

struct LNStatus {
  int id = 0;
  std::int64_t delayTime = 0;      // ms, when it was last looked at
  std::int64_t scheduledTime = 0;  // ms since 1970
  std::string title, message;
  int triggerCount = 1;   // how often this id was scheduled
  int interactCount = 0;  // and tapped before its time

  FIELDS(id, delayTime, scheduledTime, title, message, triggerCount, interactCount)
};

namespace LocalNotif {

// Both give the id; one of -1 draws a new one.
int SendNotification(engine::ScheduledNotification notification);
int SendRepeatingNotification(engine::ScheduledNotification notification, std::int64_t timeout);  // ms; whole seconds
// At a local time; the delay of the notification does not count.
int SendNotification(const engine::DateTime& date, engine::ScheduledNotification notification);
int SendRepeatingNotification(const engine::DateTime& date, engine::ScheduledNotification notification,
                              std::int64_t timeout);
void CancelNotification(int id);
void ClearNotifications();

std::vector<int> GetScheduledLocalNotifID();
std::optional<LNStatus> GetLNInfoById(int id);
void updateTriggerCountForLnId(const std::string& id);  // it was tapped

}  // namespace LocalNotif
