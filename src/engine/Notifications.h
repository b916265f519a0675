#pragma once
// Notifications of the device, which reach the player outside of the app.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/World.h"

namespace engine {

// A kind of notification, which the player can switch off in the settings of his device.
struct NotificationChannel {
  std::string id, name;
  int importance = 3;  // 3 makes a sound, 2 none
  std::string description;
};

// One that the device shows by itself, also while the app is closed.
struct ScheduledNotification {
  int id = 0;                // comes back with a tap, as "notifId"
  std::int64_t delay = 0;    // ms from now
  std::int64_t period = -1;  // ms; a negative one comes once
  std::string title, text;
  std::string data;   // for the app that a tap opens
  std::string stats;  // the same, about what the tap counts
  std::string channel = "default";
};

class Notifications : public System {
 public:
  static std::unique_ptr<Notifications> Desktop();

  virtual void CreateChannel(const NotificationChannel& channel) = 0;  // or renames it
  virtual void Schedule(const ScheduledNotification& notification) = 0;
  virtual void Cancel(int id) = 0;
  virtual void ClearShown() {}  // of those that stand on the device's screen
};

}  // namespace engine
