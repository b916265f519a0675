// The slide-in notices, one of each kind.

#include "app/Preview.h"
#include "engagement/InGameNotification.h"
#include "lobby/PopupController.h"

namespace {

template <class Info>
void Show(Info info) {
  PopupController::Instance().ShowPopup<InGameNotification>(
      POPUPS.INGAME_NOTIFICATION, [&](auto& view) { view.Initialize(std::make_shared<Info>(std::move(info))); });
}

AbstractFriend Friend(const char* name) { return {.Name = name, .SnAvatarId = 2}; }

void ShowInvite() {
  InviteStatus invite;
  invite.betAmount = 1000;
  invite.rule_type = RuleType::PARCHEESI;
  InviteNotificationInfo info(invite);
  info.Who = Friend("Theo");
  Show(info);
}

const Example kAll[] = {
    {"InGameNotification", ShowInvite},
    {"InGameNotification-rematch", [] { Show(RematchNotificaionInfo(Friend("Maya"), 500, 15)); }},
    {"InGameNotification-online", [] { Show(FriendNotificationInfo(NotifType::CHALLENGE, Friend("Ines"))); }},
    {"InGameNotification-request",
     [] { Show(FriendRequestInfo(NotifType::FRIEND_ADD, Friend("Wilhelmina-Josephine"))); }},
    {"InGameNotification-friend", [] { Show(FriendRequestInfo(NotifType::FRIEND_ACCEPT, Friend("Theo"))); }},
    {"InGameNotification-nudge",
     [] { Show(AddFriendNudgeInfo(Friend("Maya"), AddFriendNudgeCondition::GIFT_SENT, "")); }},
};

}  // namespace
