#pragma once
// What the lobby celebrates; both run as soon as they are submitted.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

// Once for all levels that were reached since the last time; else nothing.
namespace ActionShowLevelUpPopup {
ActionPtr Create();
}
// A friend has followed the player's invitation.
namespace ActionShowCongratulationsPopUp {
ActionPtr Create(const std::string& snuid, const std::string& name, std::int64_t coins, int avatarId = -1);
}
