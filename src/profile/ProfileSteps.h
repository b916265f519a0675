#pragma once
// Steps around the profile of a player; they run as soon as they are submitted.

#include <string>

#include "actions/IAction.h"

// The popup that shows profiles: once achievements run, it has the cabinet as a second tab.
int ProfilePopup();
bool IsProfileAtAchievements();  // the tab it stands on, also while it is hidden

// The own one, in the lobby: at the achievements while stars wait there.
namespace ActionOpenOwnProfile {
ActionPtr Create();
}
// Nothing while there are none.
namespace ActionShowAchievements {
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
