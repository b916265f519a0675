#pragma once
// Acts on push notifications: a friend's invitation, gifts, progress on the track of films, lucky keys. Whatever else
// comes is only counted. What they hold is written by others, so what does not fit has no effect.

#include "foundation/AbstractController.h"

namespace engine {
class Json;
}

class PushNotifController : public AbstractController<PushNotifController> {
 public:
  enum PushNotifType {
    PUSH_NOTIF_INVITE = 2,
    PUSH_NOTIF_CHIPS_GIFT = 19,
    LUCKY_CARD_SENT = 20,
    PUSH_NOTIF_GEMS_GRANT = 211
  };

  void HandleNotif(const engine::Json& data, bool clicked);  // texts by their keys; it was tapped, or came by itself

  bool AppOpenViaNotif = false;         // in this run, which the server is told with the login
  bool NotificationProcessing = false;  // an invitation may lead away, so friends don't hear that he is in the lobby

 private:
  void processInvite(const engine::Json& data, bool clicked);
};
extern template void AbstractController<PushNotifController>::Make();
