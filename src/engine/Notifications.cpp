#include "engine/Notifications.h"

#include <map>

namespace engine {
namespace {

class DesktopNotifications : public Notifications {
 public:
  void CreateChannel(const NotificationChannel& channel) override { channels_[channel.id] = channel; }

 private:
  std::map<std::string, NotificationChannel> channels_;
};

}  // namespace

std::unique_ptr<Notifications> Notifications::Desktop() { return std::make_unique<DesktopNotifications>(); }

}  // namespace engine
