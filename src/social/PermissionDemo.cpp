#include "social/PermissionDemo.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/DaruCache.h"

template void AbstractController<PermissionDemo>::Make();

namespace {

constexpr const char* kMicrophone = "android.permission.RECORD_AUDIO";
constexpr const char* kCamera = "android.permission.CAMERA";

bool IsGranted(const char* name) {
  return engine::The<engine::Device>().Permission(name) == engine::PermissionState::Granted;
}

}  // namespace

bool PermissionDemo::HasMicrophone() { return IsGranted(kMicrophone); }
bool PermissionDemo::HasCamera() { return IsGranted(kCamera); }

void PermissionDemo::RequestMultiplePermissions(Answer answer) {
  permissionCallback_ = std::move(answer);
  if (std::exchange(isAsking_, true)) return;
  permissions_ = {kMicrophone, kCamera};
  AskNext();
}

void PermissionDemo::AskNext() {
  engine::Device& device = engine::The<engine::Device>();
  while (!permissions_.empty()) {
    const std::string next = permissions_.back();
    permissions_.pop_back();
    if (device.Permission(next) == engine::PermissionState::CanBeAsked)
      return device.AskPermission(next, {this, [this](bool) { AskNext(); }});
  }
  isAsking_ = false;
  DaruCache::SetPermissionCount(DaruCache::PermissionCount() + 1);
  std::exchange(permissionCallback_, {})(HasMicrophone(), HasCamera());
}
