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

void PermissionDemo::RequestMultiplePermissions(Answer answer) { Request({kMicrophone, kCamera}, std::move(answer)); }
void PermissionDemo::RequestMicrophonePermission(Answer answer) { Request({kMicrophone}, std::move(answer)); }
void PermissionDemo::RequestCameraPermission(Answer answer) { Request({kCamera}, std::move(answer)); }

void PermissionDemo::Request(const std::vector<std::string>& permissions, Answer answer) {
  permissionCallback_ = std::move(answer);
  if (!isAsking_) all_.clear();
  for (const std::string& one : permissions) {
    if (std::ranges::find(all_, one) != all_.end()) continue;
    all_.push_back(one);
    permissions_.push_back(one);
  }
  if (!std::exchange(isAsking_, true)) AskNext();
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
