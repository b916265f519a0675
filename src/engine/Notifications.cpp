#include "engine/Notifications.h"

#include <map>

namespace engine {
namespace {

// A desktop shows none for a game that is closed.
class DesktopNotifications : public Notifications {
 public:
  void CreateChannel(const NotificationChannel& channel) override { channels_[channel.id] = channel; }
  void Schedule(const ScheduledNotification& notification) override { scheduled_[notification.id] = notification; }
  void Cancel(int id) override { scheduled_.erase(id); }

 private:
  std::map<std::string, NotificationChannel> channels_;
  std::map<int, ScheduledNotification> scheduled_;
};

}  // namespace

std::unique_ptr<Notifications> Notifications::Desktop() { return std::make_unique<DesktopNotifications>(); }

}  // namespace engine
