#include "social/ReferralLinks.h"

#include "config/ConfigurationController.h"
#include "foundation/DaruCache.h"
#include "player/UserController.h"

namespace {

struct KeptLink {
  ShareType type;
  std::string (*link)();
  void (*keep)(std::string);
};
constexpr KeptLink kKeptLinks[] = {
    {ShareType::Default, DaruCache::ReferralUrl, DaruCache::SetReferralUrl},
    {ShareType::Achievement, DaruCache::ReferralAchievementUrl, DaruCache::SetReferralAchievementUrl},
    {ShareType::LevelUp, DaruCache::ReferralLevelUpUrl, DaruCache::SetReferralLevelUpUrl},
    {ShareType::Profile, DaruCache::ReferralProfileUrl, DaruCache::SetReferralProfileUrl},
};

// Used if the service hasn't created a short link.
std::string LongLink(const char* parameter, const std::string& code) {
  return fmt::format("{}?{}={}", ConfigurationController::Instance().BaseConfiguration().ReferralDynamicLink, parameter,
                     code);
}

}  // namespace

void ReferralLinks::Fetch(engine::Component& asker) {
  for (const auto& [type, link, keep] : kKeptLinks)
    if (link().empty())
      Ask(asker, type, "",
          [keep = keep](const std::string& made) { keep(made.empty() ? LongLink("r", TheUser().promo_code) : made); });
  const std::string& own = TheUser().lucky_code;
  if (!own.empty() && !luckyKeys_.contains(own))
    Ask(asker, ShareType::LuckyKey, own, [this, own](const std::string& made) {
      if (!made.empty()) luckyKeys_[own] = made;
    });
}

void ReferralLinks::Ask(engine::Component& asker, ShareType type, const std::string& code,
                        std::function<void(const std::string&)> keep) {
  engine::RoutineHandle& asked = asked_[type];
  if (!asked.IsRunning()) asked = ShareLinkController::Instance().GetSharableReferralLink({&asker, keep}, type, code);
}

void ReferralLinks::Stop() {
  for (auto& [type, link] : std::exchange(asked_, {})) link.Stop();
}

std::string ReferralLinks::OfLuckyKey() const {
  const std::string& own = TheUser().lucky_code;
  const auto made = luckyKeys_.find(own);
  return made == luckyKeys_.end() ? LongLink("lk", own) : made->second;
}
