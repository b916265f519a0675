#include "session/ShareResult.h"

#include "engine/Analytics.h"
#include "foundation/DaruCache.h"
#include "foundation/Feedback.h"
#include "foundation/QJLogger.h"
#include "player/UserController.h"
#include "social/PromoController.h"

engine::Routine ShareResult(const char* contentType, const char* reported) {
  std::string link = DaruCache::ReferralUrl();
  if (link.empty()) {
    PromoController::Instance().SetReferralLinks();  // he has one the next time
    link = "pawnmere://invite?r=";
  }
  co_await Utils::TakeNdShareScreenShot(
      "Let`s play 'Pawnmere' together! Play with me @ " + link,
      {[contentType](engine::ShareResult, const std::string& target) {
        QJLogger::LogAnalyticsEvent("share", {{"share_method", target}, {"content_type", contentType}});
      }});
  UserController::Instance().SendWinResultShare(reported);
}
