#pragma once
// The presence service of the router: who of the friends is online, invitations, answers of friends, and money that the
// server has granted.

#include <cstdint>
#include <string>

#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

struct StatusUpdatePacket;

class StatusController : public AbstractController<StatusController> {
 public:
  engine::Event<const std::string&, bool> onFriendStatusUpdate;  // his pid; whether he has the gold pass
  engine::Event<const std::string&> OnFriendReqAccept;           // the pid of who has accepted

  // ---- From the router
  void OnReconnect();  // it has been joined anew, or an update was missed
  void onStatusGetAck();
  void OnStatusUpdate(const StatusUpdatePacket& update);

  // ---- What friends see of the player
  void UpdateStatus(PlayerStatus status, const std::string& param);
  bool MarkStatusEnteredLobby();  // false when he isn't there, or is a guest
  void ResetMyStatusUpdateTimer() { lastMyStatusSubmit_ = 0; }

 private:
  void OnRouterJoin();
  void UpdateCurrentStatus();
  // One call of that name at a time
  void Again(const char* name, double seconds, void (StatusController::*call)());

  std::int64_t lastStatusUpdate_ = 0, lastConnectTimestamp_ = 0;  // ms since 1970
  std::int64_t lastMyStatusSubmit_ = 0;                           // s since 1970
  bool routerStatusAcked_ = false;
  PlayerStatus currentStatus_ = PlayerStatus::STATUS_OFFLINE;
  std::string currentStatusParam_;
};
extern template void AbstractController<StatusController>::Make();
