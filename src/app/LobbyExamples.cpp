// The lobby itself, with everything in it and on the first day.

#include "app/Preview.h"
#include "protocol/UserApiRequest.h"
#include "service/Documents.h"
#include "startup/UserController.h"
#include "startup/UserDocument.h"

namespace {

const Example kEverything("Lobby", [] {});
const Example kFirstDay("Lobby-new", [] {
  UserController::Instance().ParseUserGetResponse(
      ReadReply<UserGetResponse>(engine::Json::Parse(service::FilledDocument("new-player"))));
});

}  // namespace
