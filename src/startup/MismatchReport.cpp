#include "startup/MismatchReport.h"

#include "foundation/DaruCache.h"
#include "foundation/Identity.h"
#include "player/UserController.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"

void SendMismatchReport(engine::Component& sender, const MismatchReport& report) {
  const UserModel* user = UserController::GetCurrentUser();
  auto or_ = [](const std::string& value, const char* otherwise) { return value.empty() ? otherwise : value; };
  sender.Start(NetworkController::PostRequest<EmptyResponse>(
      (report.address.empty() ? UserApiController::Instance().getActiveApiUrl() : report.address) +
          "/user/unity_logmismatch",
      {{"access_token", or_(user ? user->accessToken : "", "debug_access")},
       {"pid", user ? user->Pid : "12345"},
       {"duid", or_(DaruCache::Duid(), "debug_duid")},
       {"client_version", DaruCache::ClientVersion()},
       {"installOS", Utils::GetInstallOs()},
       {"mismatchType", report.mismatchType},
       {"InstanceId", report.instanceId},
       {"simulatedInfo", report.simulatedInfo},
       {"recivedInfo", report.recivedInfo},
       {"extraInfo", report.extraInfo}}));
}
