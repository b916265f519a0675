#include "protocol/CheckInternetConnectivity.h"

#include "engine/Entity.h"
#include "engine/Http.h"
#include "engine/Template.h"
#include "protocol/NetworkController.h"

COMPONENT(CheckInternetConnectivity)

static constexpr int RECHECK_DELAY_SECONDS = 10;

void CheckInternetConnectivity::OnCreate() {
  if (instance_) return engine::Destroy(this);
  instance_ = this;
  entity().Persist();
}

void CheckInternetConnectivity::OnDestroy() {
  if (instance_ == this) instance_ = nullptr;
}

bool CheckInternetConnectivity::IsDeviceConnectedToInternet() {
  return NetworkController::Instance().GetNetworkReachability() != engine::Reachability::NotReachable;
}

engine::Routine CheckInternetConnectivity::CheckWebConnectivity(int delayinSeconds) {
  co_await engine::NextFrame();
  for (int delay = delayinSeconds;; delay = RECHECK_DELAY_SECONDS) {
    if (delay > 0) co_await engine::Seconds(delay);
    engine::HttpReply reply{.error = "no network"};
    if (IsDeviceConnectedToInternet()) reply = co_await engine::Http::Download(weburl_, "", {.isDirect = true});
    internetConnected_ = !reply.HasFailed() && reply.status < 400;
    firstCheckCompleted_ = true;
  }
}
