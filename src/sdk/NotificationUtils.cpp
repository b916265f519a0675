#include "sdk/NotificationUtils.h"

#include "engine/Json.h"
#include "engine/Notifications.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"
#include "foundation/Identity.h"

namespace NotificationUtils {

int SetLocalNotification(const Notification& notification, int notificationID) {
  auto& device = engine::The<engine::Notifications>();
  if (notificationID != -1 && notification.Replace) device.Cancel(notificationID);
  const bool isRepeated = notification.RepeatPeriod >= 0;
  const std::string& channel = notification.Channel;
  const int id = Utils::GetRandomNumber(1, std::numeric_limits<int>::max());
  device.Schedule({.id = id,
                   .delay = notification.DeltaTime,
                   .period = isRepeated ? notification.RepeatPeriod / 1000 * 1000 : -1,
                   .title = notification.Title,
                   .text = notification.ActionMessage,
                   .data = isRepeated ? "" : engine::JsonWriter().Record(notification.CustomData).Take(),
                   .channel = isRepeated || channel.empty() ? "default" : channel});
  return id;
}

Registry LoadRegisteredNotificationsFromCache() {
  Registry registry;
  if (const std::string text = DaruCache::LnInfo(); !text.empty())
    for (const auto& one : engine::Json::Parse(text).Members()) registry[std::string(one.key)] = one.value.Int();
  return registry;
}

void SaveNotificationToCache(const Registry& data) { DaruCache::SetLnInfo(engine::JsonWriter().Record(data).Take()); }

}  // namespace NotificationUtils
