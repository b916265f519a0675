#include "sdk/DZeroStatsController.h"

#include "engine/Analytics.h"
#include "engine/Device.h"
#include "engine/Http.h"
#include "engine/Json.h"
#include "engine/Service.h"
#include "foundation/Clock.h"
#include "foundation/Constants.h"
#include "foundation/DaruCache.h"
#include "foundation/Texts.h"
#include "player/UserController.h"
#include "protocol/UserApiController.h"
#include "sdk/DADUR.h"

template void AbstractController<DZeroStatsController>::Make();

void DZeroStatsController::Initialize() {
  url_ = UserApiController::Instance().getActiveApiUrl() + "/user/DZeroStats/LogStats";
}

void DZeroStatsController::LogEvent(const std::string& counter, const std::string& firebaseEvent,
                                    const std::string& kingdom, const std::string& phylum) {
  if (DaruCache::HasStartedAnyGame()) return;
  const UserModel* user = UserController::GetCurrentUser();
  const bool isKnown = user && !Utils::IsBlank(user->Pid);
  const std::string version = fmt::format("{}", Constants::ClientVersion);
  engine::JsonWriter body;
  body.Object().Key(isKnown ? "pid" : "duid").Value(isKnown ? user->Pid : DaruCache::Duid());
  body.Key("counter").Value(counter).Key("phylum").Value(phylum).Key("kingdom").Value(kingdom);
  body.Key("genus").Value(DADUR::GetSessionId()).Key("clazz").Value(DaruCache::Duid());
  body.Key("family").Value(fmt::format("{}", Utils::MillisecondsNow()));
  body.Key("installOs").Value(engine::The<engine::Device>().Info().osVersion + version);
  body.Key("clientVersion").Value(version).End();
  QJLogger::LogAnalyticsEvent(firebaseEvent, "param", std::string(body.Text()));
  Start(Send(body.Take()));
}

engine::Routine DZeroStatsController::Send(std::string body) {
  if (!engine::The<engine::Device>().IsOnline() || !DADUR::StatsInstance()) co_return;
  const engine::HttpReply reply = co_await engine::Http::PostJson(url_, std::move(body));
  if (reply.HasFailed() || reply.status / 100 != 2)
    QJLogger::LogException(fmt::format("Can't send out any stats from dzero controller: {}",
                                       reply.HasFailed() ? reply.error : fmt::format("status {}", reply.status)));
}
