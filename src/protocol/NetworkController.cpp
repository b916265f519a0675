#include "protocol/NetworkController.h"

#include "foundation/Telemetry.h"
#include "protocol/SessionQuestions.h"

template void AbstractController<NetworkController>::Make();

const char* ReachabilityName(engine::Reachability reachability) {
  static constexpr const char* names[] = {"NotReachable", "ReachableViaCarrierDataNetwork",
                                          "ReachableViaLocalAreaNetwork"};
  return names[static_cast<int>(reachability)];
}

engine::Reachability NetworkController::GetNetworkReachability() const {
  return engine::The<engine::Device>().Network();
}

int NetworkController::GetNetworkState() const {
  static constexpr int states[] = {0, 2, 1};
  return states[static_cast<int>(GetNetworkReachability())];
}

bool NetworkController::IsUserOffline() const {
  const SessionQuestions& session = AskSession();
  return GetNetworkReachability() == Reachability::NotReachable ||
         (!session.onlineLoginInProgress() && !session.isLoggedIn());
}

engine::Routine NetworkController::Watch() {
  currentNetworkState_ = GetNetworkReachability();
  Telemetry::Count({"debug", 1, "network_start", ReachabilityName(currentNetworkState_)});
  while (true) {
    co_await engine::Seconds(0.5);
    const Reachability now = GetNetworkReachability();
    if (now == currentNetworkState_) continue;
    currentNetworkState_ = now;
    QJLogger::Log(std::string("ConnectionTypeChangeListener: ") + ReachabilityName(now));
    OnNetworkTypeChange();
    Telemetry::Count({"debug", 1, "network_change", ReachabilityName(now)});
  }
}
