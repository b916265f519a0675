#include "sdk/NotificationUtils.h"

#include "actions/ActionController.h"
#include "engine/Notifications.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"
#include "foundation/Identity.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionHandleDeeplink.h"
#include "startup/DeviceInfoController.h"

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

void handleLN(const engine::Json& customData) {
  if (const auto stat = engine::Json::TryParse(customData["statsMsg"].Text()))
    Telemetry::Count(
        {"local_notif_interact", (*stat)["count"].Int(), "open", (*stat)["kingdom"].Text(), "android", "local"});
  DeviceInfoController::Instance().SetDauSource("local_notif", "1");
  for (const auto& one : customData.Members()) Run(ActionHandleDeeplink::Create(one.value.Text()));
}

Registry LoadRegisteredNotificationsFromCache() {
  Registry registry;
  if (const std::string text = DaruCache::LnInfo(); !text.empty())
    for (const auto& one : engine::Json::Parse(text).Members()) registry[std::string(one.key)] = one.value.Int();
  return registry;
}

void SaveNotificationToCache(const Registry& data) { DaruCache::SetLnInfo(engine::JsonWriter().Record(data).Take()); }

}  // namespace NotificationUtils
