#pragma once
// Steps for the layer in front of a board that waits for its players.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

namespace ActionShow2v2PreGameStart {
ActionPtr Create(bool show, const std::string& privateKey, bool isHost, std::int64_t betAmount);
}
namespace ActionShowAndFillInviteLayerPrivateTable {
ActionPtr Create(bool show, const std::string& privateKey, bool isHost, std::int64_t betAmount);
}
namespace ActionShowVideoPreview {
ActionPtr Create(bool isHost, const std::string& privateKey, std::int64_t bet, bool reconnected);
}

// The private table can't be entered.
namespace ActionOnPrivateTableError {
ActionPtr Create(bool firePopup);
}
