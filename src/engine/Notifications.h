#pragma once
// Notifications of the device, which reach the player outside of the app.

#include <memory>
#include <string>
#include <vector>

#include "engine/World.h"

namespace engine {

// A kind of notification, which the player can switch off in the settings of his device.
struct NotificationChannel {
  std::string id, name;
  int importance = 3;  // 3 makes a sound, 2 none
};

class Notifications : public System {
 public:
  static std::unique_ptr<Notifications> Desktop();

  virtual void CreateChannel(const NotificationChannel& channel) = 0;  // or renames it
};

}  // namespace engine
