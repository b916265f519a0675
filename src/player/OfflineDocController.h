#pragma once
// The player as the device remembers him, and the document that the server would send of him.

#include <memory>
#include <optional>

#include "player/UserDocument.h"

class UserModel;

namespace OfflineDocController {

std::unique_ptr<UserModel> SavedUser();  // with what was still to be shown to him; null for none that can be read

// None when it remembers nobody, unless forced: then it is a new player, known to this device alone, or with the ids of
// the one whose record can't be read.
std::optional<UserGetResponse> GenerateFakeUserResponse(bool force);

}  // namespace OfflineDocController
