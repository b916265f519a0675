#pragma once
// Requests of the user API for the player who is logged in.

#include "player/UserController.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"

// His pid and access token go along. Nothing happens while there is no player; no answer comes once the asker is gone.
//
//   PostUser<ChestResponse>(*this, "/user/openChest", {{"slot", slot}}, {this, &ChestController::OnChestOpened});
template <class T>
void PostUser(engine::Component& asker, const char* path, RequestParams fields = {},
              engine::Callback<ResponsePayload<T>&> listener = {}, RequestOptions options = {}) {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  fields.try_emplace("pid", user->Pid);
  fields.try_emplace("access_token", user->accessToken);
  asker.Start(NetworkController::PostRequest<T>(UserApiController::Instance().getActiveApiUrl() + path,
                                                std::move(fields), std::move(listener), options));
}
