#include "startup/OfflineDocController.h"

#include "engine/Json.h"
#include "foundation/DaruCache.h"
#include "startup/UserController.h"

std::optional<UserGetResponse> OfflineDocController::GenerateFakeUserResponse(bool force) {
  std::unique_ptr<UserModel> user;
  if (const auto saved = engine::Json::TryParse(DaruCache::UserModel()); saved && saved->IsObject()) {
    user = std::make_unique<UserModel>();
    engine::FromJson(*user, *saved);
  } else if (force) {
    user = UserController::BuildOfflineUserModel();
  } else {
    return std::nullopt;
  }
  UserGetResponse document;
  document.user = user->GenerateFakeUserResponse();
  document.OfflineUser = true;
  return document;
}
