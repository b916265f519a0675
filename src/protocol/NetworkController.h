#pragma once
// Watches the kind of network that the device has, and sends the requests of the user API.

#include "engine/Device.h"
#include "foundation/AbstractController.h"
#include "protocol/UserApiRequest.h"

class NetworkController : public AbstractController<NetworkController> {
 public:
  using Reachability = engine::Reachability;

  // The codes of the server, and those that stand for what went wrong on the way. The server may send others.
  static constexpr int RETURN_CODE_SUCCESS = 0;
  static constexpr int RETURN_CODE_ERROR = 1;  // an HTTP status that is not expected
  static constexpr int RETURN_CODE_BAD_PARAMS = 2;
  static constexpr int RETURN_CODE_BAD_URL = 3;
  static constexpr int RETURN_CODE_BAD_CHECKSUM = 4;  // the reply has none
  static constexpr int RETURN_CODE_EXPIRED = 5;
  static constexpr int RETURN_CODE_PAYLOAD_ERROR = 6;
  static constexpr int RETURN_CODE_HOST_UNREACHABLE = 7;
  static constexpr int RETURN_CODE_BAD_RESPONSE = 8;  // it can't be read
  static constexpr int RETURN_CODE_ATTEMPTED_HACK = 9;
  static constexpr int RETURN_CODE_BLOCK = 10;
  static constexpr int RETURN_CODE_MAINTENANCE = 99;

  // Tells nothing: listeners ask GetNetworkReachability.
  engine::Event<> OnNetworkTypeChange;

  Reachability GetNetworkReachability() const;  // asked anew
  Reachability GetCurrentNetworkState() const { return currentNetworkState_; }
  // 1 for a local network, 2 for the carrier's, 0 for none.
  int GetNetworkState() const;
  // Also without a player who is logged in or about to be.
  bool IsUserOffline() const;

  // Posts a form to the user API; `url` begins with UserApiController::getActiveApiUrl. Started on the component that
  // asks, and over without a callback when that goes. The payload is read by field name, then by T's own
  // Deserialize(const Json&) if it has one.
  //
  //   Start(NetworkController::PostRequest<ChestResponse>(url, {{"pid", pid}}, {this, &ChestLayer::OnReply}));
  template <class T>
  static engine::Routine PostRequest(std::string url, RequestParams requestParams,
                                     engine::Callback<ResponsePayload<T>&> callback = {}, RequestOptions options = {}) {
    return detail::SendUserApiRequest(std::move(url), std::move(requestParams),
                                      std::make_shared<detail::UserApiRequestFor<T>>(std::move(callback)), options);
  }

 protected:
  void Initialize() override { currentNetworkState_ = GetNetworkReachability(); }
  void OnStart() override { Start(Watch()); }

 private:
  engine::Routine Watch();

  Reachability currentNetworkState_ = Reachability::NotReachable;
};
extern template void AbstractController<NetworkController>::Make();

// As telemetry and the log name it.
const char* ReachabilityName(engine::Reachability reachability);
