#pragma once
// Makes the document that the server would send, from what the device remembers of the player.

#include <optional>

#include "startup/UserDocument.h"

namespace OfflineDocController {

// None when it remembers nobody, unless forced: then it is a new player, known to this device alone.
std::optional<UserGetResponse> GenerateFakeUserResponse(bool force);

}  // namespace OfflineDocController
