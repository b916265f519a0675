#pragma once
// The presence service of the router: who of the friends is online, invitations, answers of friends, and money that the
// server has granted.

#include <cstdint>
#include <string>

#include "foundation/AbstractController.h"
#include "foundation/Enums.h"
#include "social/RouterService.h"

struct GrantUpdateInfo;
struct StatusUpdatePacket;

class StatusController : public AbstractController<StatusController> {
 public:
  StatusController();

  engine::Event<const std::string&, bool> onFriendStatusUpdate;  // his pid; whether he has the gold pass
  engine::Event<const std::string&> OnFriendReqAccept;           // the pid of who has accepted

  // ---- From the router
  void OnReconnect();  // it has been joined anew, or an update was missed
  void onStatusGetAck() { service_.OnAnswer(); }
  void OnStatusUpdate(const StatusUpdatePacket& update);

  // ---- What friends see of the player
  void UpdateStatus(PlayerStatus status, const std::string& param);
  bool MarkStatusEnteredLobby();  // false when he isn't there, or is a guest
  void ResetMyStatusUpdateTimer() { lastMyStatusSubmit_ = 0; }

 private:
  void UpdateCurrentStatus();
  void TellGrant(const std::shared_ptr<GrantUpdateInfo>& grant);

  RouterService service_;
  std::int64_t lastMyStatusSubmit_ = 0;  // s since 1970
  PlayerStatus currentStatus_ = PlayerStatus::STATUS_OFFLINE;
  std::string currentStatusParam_;
};
extern template void AbstractController<StatusController>::Make();
