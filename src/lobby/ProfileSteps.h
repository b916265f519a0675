#pragma once
// Steps around the profile of a player; they run as soon as they are submitted.

#include <string>

#include "actions/IAction.h"

// The own one, in the lobby.
namespace ActionOpenOwnProfile {
ActionPtr Create();
}
// The popup, once the figures of who sits at that seat have come.
namespace ActionShowPlayerProfile {
ActionPtr Create(int index);
}
// Where the own name, country and picture are changed.
namespace ActionEditProfile {
ActionPtr Create();
}
