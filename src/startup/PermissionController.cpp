#include "startup/PermissionController.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "startup/LoginController.h"

template void AbstractController<PermissionController>::Make();

namespace {

constexpr const char* kNotifications = "android.permission.POST_NOTIFICATIONS";
constexpr int kLastLevelWithout = 32;  // older systems don't ask

void CountPermission(const char* what, bool isGranted) {
  Telemetry::Count({"open", 1, "permission", kNotifications, what, isGranted ? "true" : "false", DaruCache::Duid()});
}

}  // namespace

void PermissionController::AskPermissions() {
  auto& device = engine::The<engine::Device>();
  if (device.Info().apiLevel <= kLastLevelWithout ||
      device.Permission(kNotifications) != engine::PermissionState::CanBeAsked)
    return LoginController::Instance().OnPermissionsAsked();
  CountPermission("ask", false);
  device.AskPermission(kNotifications, {this, [](bool isGranted) {
                                          CountPermission("request", isGranted);
                                          LoginController::Instance().OnPermissionsAsked();
                                        }});
}
