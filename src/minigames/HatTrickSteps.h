#pragma once
// Steps of the hat trick. They run as soon as they are submitted.

#include "actions/IAction.h"

namespace ActionUpdateHatTrickLobbyButton {
ActionPtr Create();  // a turn is free, or no more
}
