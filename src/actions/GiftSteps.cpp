#include "actions/GiftSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionEnableGift::Create(bool enable) {
  return AtOnce("ActionEnableGift", [] {});
}

ActionPtr ActionSetLastRecievedGift::Create() {
  return Queued("ActionSetLastRecievedGift", [] {});
}
