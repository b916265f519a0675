// What is asked of the server for the player, beside his document and his receipt.

#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"
#include "startup/UserController.h"
#include "startup/UserReplies.h"

void UserController::StartExtendedUserDataGet() {
  if (!user_) return;
  Start(NetworkController::PostRequest<UserGetExtendedResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/user/getUserExtendedInfo",
      {{"access_token", user_->accessToken}, {"pid", user_->Pid}}));
}
