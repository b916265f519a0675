#include "social/FriendSteps.h"

#include "notices/SliderNotificationController.h"
#include "popups/PopupSteps.h"
#include "social/Friendpopup.h"

ActionPtr ActionOnFriendStatusChange::Create(const std::string& pid, PlayerStatus newStatus, PlayerStatus oldStatus) {
  return AtOnce("ActionOnFriendStatusChange", [=] {
    if (oldStatus == PlayerStatus::STATUS_OFFLINE && newStatus != oldStatus)
      SliderNotificationController::Instance().QueueFriendComingOnline(pid);
    Run(ActionUpdateFriendsCard::Create(pid));
  });
}

ActionPtr ActionUpdateFriendsCard::Create(const std::string& pid) {
  return AtPopup<Friendpopup>("ActionUpdateFriendsCard", POPUPS.FRIENDS_POPUP,
                              [pid](Friendpopup& friends) { friends.OnStatusUpdate(pid); });
}

ActionPtr ActionOnFriendListUpdate::Create() {
  return AtPopup<Friendpopup>("ActionOnFriendListUpdate", POPUPS.FRIENDS_POPUP,
                              [](Friendpopup& friends) { friends.OnFriendListFetchComplete(); });
}
