#include "sdk/NotificationUtils.h"

#include "actions/ActionController.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionHandleDeeplink.h"
#include "notices/PushNotifController.h"
#include "sdk/LocalNotif.h"
#include "startup/ApplicationController.h"
#include "startup/DeviceInfoController.h"

namespace {

std::string ToText(const std::optional<StatsRow>& row) {
  if (!row) return "";
  engine::JsonWriter out;
  out.Object().Key("counter").Value(row->counter).Key("count").Value(row->count).Key("kingdom").Value(row->kingdom);
  out.Key("phylum").Value(row->phylum).Key("clazz").Value(row->classs);
  out.Key("family").Value(row->family).Key("genus").Value(row->genus).End();
  return out.Take();
}

}  // namespace

namespace NotificationUtils {

int SetLocalNotification(const Notification& notification, int notificationID) {
  if (notificationID != -1 && notification.Replace) LocalNotif::CancelNotification(notificationID);
  engine::ScheduledNotification sent{.id = -1,
                                     .delay = notification.DeltaTime,
                                     .title = notification.Title,
                                     .text = notification.ActionMessage,
                                     .stats = ToText(notification.statDisplay)};
  if (notification.RepeatPeriod >= 0) return LocalNotif::SendRepeatingNotification(sent, notification.RepeatPeriod);
  sent.data = engine::JsonWriter().Record(notification.CustomData).Take();
  if (!notification.Channel.empty()) sent.channel = notification.Channel;
  return LocalNotif::SendNotification(sent);
}

void handleLN(const engine::Json& customData) {
  if (const auto stat = engine::Json::TryParse(customData["statsMsg"].Text()))
    Telemetry::Count(
        {"local_notif_interact", (*stat)["count"].Int(), "open", (*stat)["kingdom"].Text(), "android", "local"});
  DeviceInfoController::Instance().SetDauSource("local_notif", "1");
  for (const auto& one : customData.Members()) Run(ActionHandleDeeplink::Create(one.value.Text()));
}

void handlePN(const engine::Json& data) {
  PushNotifController::Instance().HandleNotif(data, false);
  PushNotifController::Instance().AppOpenViaNotif = true;
}

void handlePNIntent(const engine::Json& data) {
  if (!ApplicationController::Instance().HasApplicationJustOpened()) return;
  PushNotifController::Instance().HandleNotif(data, true);
  PushNotifController::Instance().AppOpenViaNotif = true;
}

Registry LoadRegisteredNotificationsFromCache() {
  Registry registry;
  if (const std::string text = DaruCache::LnInfo(); !text.empty())
    for (const auto& one : engine::Json::Parse(text).Members()) registry[std::string(one.key)] = one.value.Int();
  return registry;
}

void SaveNotificationToCache(const Registry& data) { DaruCache::SetLnInfo(engine::JsonWriter().Record(data).Take()); }

}  // namespace NotificationUtils
