#include "protocol/CheckInternetConnectivity.h"

#include "engine/Device.h"
#include "engine/Entity.h"
#include "engine/Http.h"
#include "engine/Service.h"

COMPONENT(CheckInternetConnectivity)

static constexpr float RECHECK_DELAY_SECONDS = 10;

void CheckInternetConnectivity::OnCreate() {
  if (instance_) return engine::Destroy(*this);
  instance_ = *this;
  entity().Persist();
}

bool CheckInternetConnectivity::IsDeviceConnectedToInternet() {
  return engine::The<engine::Device>().Network() != engine::Reachability::NotReachable;
}

engine::Routine CheckInternetConnectivity::CheckWebConnectivity(float delayInSeconds) {
  co_await engine::NextFrame();
  for (float delay = delayInSeconds;; delay = RECHECK_DELAY_SECONDS) {
    if (delay > 0) co_await engine::Seconds(delay);
    if (!IsDeviceConnectedToInternet()) co_return;
    const engine::HttpReply reply = co_await engine::Http::Download(weburl_);
    internetConnected_ = !reply.HasFailed() && reply.status < 400;
    firstCheckCompleted_ = true;
  }
}
