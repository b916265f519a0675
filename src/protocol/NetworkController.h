#pragma once
// Watches the kind of network that the device has, and sends the requests of the user API.

#include "engine/Device.h"
#include "foundation/AbstractController.h"

class NetworkController : public AbstractController<NetworkController> {
 public:
  using Reachability = engine::Reachability;

  // Tells nothing: listeners ask GetNetworkReachability.
  engine::Event<> OnNetworkTypeChange;

  Reachability GetNetworkReachability() const;  // asked anew
  Reachability GetCurrentNetworkState() const { return currentNetworkState_; }
  // 1 for a local network, 2 for the carrier's, 0 for none.
  int GetNetworkState() const;
  // Also without a player who is logged in or about to be.
  bool IsUserOffline() const;

 protected:
  void Initialize() override { currentNetworkState_ = GetNetworkReachability(); }
  void OnStart() override { Start(Watch()); }

 private:
  engine::Routine Watch();

  Reachability currentNetworkState_ = Reachability::NotReachable;
};

// As telemetry and the log name it.
const char* ReachabilityName(engine::Reachability reachability);
