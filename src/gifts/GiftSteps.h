#pragma once
// Steps that show gifts between players; they run as soon as they are submitted.

#include <string>

#include "actions/IAction.h"

// The choice of gifts for the player at that seat.
namespace ActionShowGiftPopup {
ActionPtr Create(int toIndex);
}
// Another table has other gifts.
namespace ActionResetGiftPopup {
ActionPtr Create();
}
// What the player has, or who is there, has changed while it is open.
namespace ActionUpdateGiftPopup {
ActionPtr Create();
}

// From the giver's corner to the receiver's picture.
namespace ActionAnimateGift {
ActionPtr Create(const std::string& giftId, const std::string& fromPid, const std::string& toPid);
}
// In the box of the player at that seat, as he has it already.
namespace ActionShowGiftIcon {
ActionPtr Create(const std::string& giftId, int toIndex);
}
// The same for everybody's latest gift, as a game starts or goes on.
namespace ActionSetLastRecievedGift {
ActionPtr Create();
}
namespace ActionResetGifts {
ActionPtr Create();
}

// The gift signs at the seats: whether they are there, and whether they can be tapped.
namespace ActionEnableGift {
ActionPtr Create(bool enable);
}
namespace ActionDisableGifts {
ActionPtr Create(bool enable);
}
