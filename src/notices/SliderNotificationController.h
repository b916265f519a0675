#pragma once
// The notices that slide in from above, in the lobby and at the table: one at a time, in the order in which they came.

#include <deque>
#include <memory>

#include "foundation/AbstractController.h"
#include "notices/NotificationInfo.h"

class GamePlayer;

// A player of the table, as notices name him.
AbstractFriend PersonOf(const GamePlayer& player);

class SliderNotificationController : public AbstractController<SliderNotificationController> {
 public:
  // ---- What has happened
  void QueueInGameNotification(const InviteStatus& invite);
  void QueueFriendComingOnline(const std::string& pid);  // a few at most in a short time
  void ShowRematchNotification(const AbstractFriend& who, std::int64_t bet, std::int64_t seconds,
                               engine::Callback<> accept, engine::Callback<> decline);
  void HideRematchNotification();

  struct FriendRequest {
    bool isInvite = false;  // he asks; else he has accepted
    bool isInGame = false;  // answered over the game's connection
    std::string source, gameInstanceId;
  };
  void ShowFriendRequestNotification(const AbstractFriend& who, const FriendRequest& request);
  void ShowAddFriendNudgeNotification(const AbstractFriend& who, AddFriendNudgeCondition condition,
                                      const std::string& gameInstanceId);
  void ShowVideoChatRequestNotification(const AbstractFriend& who, bool isInvite);  // else he has accepted

  void ShowNoLeaguesRewardNotification();  // the game that begins earns nothing in the player's league

  // ---- Invitations
  void OnInviteAccept(const InviteStatus& invite);
  void ShowSwitchTablePopup(const InviteStatus& invite);  // asks before a running game is left

  // The next one, once the screen is free for it; true when it comes now.
  bool TriggerNotification();

 private:
  void Queue(std::shared_ptr<const FriendNotificationInfo> info);
  void ForgetThoseOfOthers();
  bool IsScreenBusy() const;
  void AcceptInvite(const InviteStatus& invite);
  void SwitchTable(const InviteStatus& invite);
  void AcceptFriend(const AbstractFriend& who, const FriendRequest& request);

  std::deque<std::shared_ptr<const FriendNotificationInfo>> notificationQueue;
  std::string pid_;                             // whom they are for
  std::int64_t lastOnlineNotifShownTimer_ = 0;  // s since 1970
  int onlineNotifShownCount_ = 0;               // since the last pause
};
extern template void AbstractController<SliderNotificationController>::Make();
