#pragma once
// Steps that open dice land.

#include "actions/IAction.h"

namespace ActionOpenDiceLandPopup {
ActionPtr Create();  // in its turn
}
// The island as it is seen first, behind the chest: the dice fly to their place, and the faces are shown one by one.
namespace ActionShowFirstIsland {
ActionPtr Create();
}
// The invitation, to whom it concerns.
namespace ActionShowDiceLandIntro {
ActionPtr Create();
}
