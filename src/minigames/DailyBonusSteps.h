#pragma once
// Steps of the daily bonus. They run as soon as they are submitted.

#include "actions/IAction.h"

// The bonus that waits, or the time to the next one; only in the lobby.
namespace ActionShowDailyBonusPopup {
ActionPtr Create(bool isFromLobbyButton);
}
