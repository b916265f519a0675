#include "social/PromoController.h"

#include "config/ConfigurationController.h"
#include "config/ExperimentController.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionShowGenericPopup.h"
#include "player/UserController.h"
#include "player/UserDocument.h"
#include "session/GameController.h"
#include "social/ShareLinkController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"

template void AbstractController<PromoController>::Make();

void PromoController::OnUserGetResponse(const UserGetResponse& reply) {
  if (SessionController::Instance().ShowNotParseOfflineUserDoc()) return;
  hideReferralCode_ = reply.user.hideReferralCode;
  promotionUsedCountMap_ = reply.user.promotionCountMap;
}

void PromoController::OnLuckyKeyCode(const std::string& code) {
  luckyKeyCode_ = code;
  Telemetry::Count({"button", 1, "link_clicked", "lucky_key", code});
}

void PromoController::OnWhatsappLinkCode(const std::string& code, const std::string& source) {
  if (!UserController::GetCurrentUser() || !CanUsePromo(PromotionType::WhatsApp) || IsReferalShowed) return;
  whatsAppCode_ = code;
  source_ = source;
  Telemetry::Count({"button", 1, "link_clicked", "referrals", code, source});
}

void PromoController::OnFacebookLink(const std::string& requestId) {
  if (UserController::GetCurrentUser()) fbRequestId_ = requestId;
}

void PromoController::ShowUpdatePromoPopup() {
  if (!SceneController::Instance().IsInLobby()) return;
  auto openStore = [] {
    engine::The<engine::Device>().OpenLink(ConfigurationController::Instance().BaseConfiguration().GoogleAppStoreLink);
  };
  Run(ActionShowGenericPopup::Create(
      "Update", "UPDATE_MESSAGE_TOKEN",
      {.primary = openStore, .primaryButtonText = "Update", .trackingData = "invite_notif"}));
}

// ---- Referrals

const UserReferralData& PromoController::ReferralData() const {
  static const UserReferralData none;
  const auto& data = TheUser().referral_data;
  return data ? *data : none;
}

void PromoController::SetReferralData(const UserReferralData& data) {
  if (UserModel* user = UserController::GetCurrentUser()) user->referral_data = data;
}

bool PromoController::UserEligibleForInvitePopupOnResultScreen() const {
  if (!SceneController::Instance().IsInGame()) return false;
  const UserModel& user = TheUser();
  const auto& games = user.gamesPlayedTimestampQueue;  // when they have ended
  if (!games || games->queue.empty() || !GameController::Instance().AmISeated()) return false;
  const auto& config = user.gameEndInviteBtnConfig;
  if (config && std::ssize(games->queue) >= config->minimumNumberOfGames &&
      Utils::MillisecondsNow() - config->timeSpan < games->queue.back())
    return true;
  Telemetry::Count(
      {"chatbot", 1, "lobby_invite_friends", "Eligibility_client", "bot_nudge_games_played_false", "referral", "no"});
  return false;
}

bool PromoController::CanUsePromo(PromotionType type) const {
  if (type == PromotionType::WhatsApp && hideReferralCode_) return false;
  const auto used = promotionUsedCountMap_.find(type);
  const auto limits = ConfigurationController::Instance().BaseConfiguration().PromotionConfig.Limits();
  const auto limit = limits.find(type);
  return limit != limits.end() && (used == promotionUsedCountMap_.end() ? 0 : used->second) < limit->second;
}

static bool HasVariant(const char* experiment) {
  return ExperimentController::Instance().GetVariantForExperiment(experiment) > 1;
}
bool PromoController::IsReferralIncentivesEnabled() const {
  return HasVariant(ExperimentController::ExperimentNames::PARCHISI_REFERRAL_INCENTIVES);
}
bool PromoController::IsPromoSharingEnabled() const {
  return HasVariant(ExperimentController::ExperimentNames::PARCHISI_PROMOTE_SHARE);
}

void PromoController::SetReferralLinks() {
  if (!IsReferralIncentivesEnabled()) return;
  const std::pair<std::string, ShareType> links[] = {{DaruCache::ReferralUrl(), ShareType::Default},
                                                     {DaruCache::ReferralAchievementUrl(), ShareType::Achievement},
                                                     {DaruCache::ReferralLevelUpUrl(), ShareType::LevelUp},
                                                     {DaruCache::ReferralProfileUrl(), ShareType::Profile}};
  for (const auto& [link, type] : links)
    if (link.empty() && !links_[type].IsRunning())
      links_[type] = ShareLinkController::Instance().GetSharableReferralLink(
          {this, &PromoController::LinkGeneratedCallback}, type, "");
}

void PromoController::LinkGeneratedCallback(const std::string& url, ShareType type) {
  const std::string link = !url.empty() ? url
                                        : ConfigurationController::Instance().BaseConfiguration().ReferralDynamicLink +
                                              "?r=" + TheUser().promo_code;
  if (type == ShareType::Achievement) return DaruCache::SetReferralAchievementUrl(link);
  if (type == ShareType::LevelUp) return DaruCache::SetReferralLevelUpUrl(link);
  if (type == ShareType::Profile) return DaruCache::SetReferralProfileUrl(link);
  DaruCache::SetReferralUrl(link);
}
