#include "social/PromoController.h"

#include "config/ConfigurationController.h"
#include "config/ExperimentController.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/KeyTables.h"
#include "foundation/QJLogger.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionShowGenericPopup.h"
#include "localisation/LanguageManager.h"
#include "player/Receipts.h"
#include "player/UserController.h"
#include "player/UserDocument.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"
#include "session/GameController.h"
#include "social/InviteSteps.h"
#include "social/ShareLinkController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"

template void AbstractController<PromoController>::Make();

void PromoController::OnUserGetResponse(const UserGetResponse& reply) {
  if (SessionController::Instance().ShowNotParseOfflineUserDoc()) return;
  hideReferralCode_ = reply.user.hideReferralCode;
  if (!hideReferralCode_) IsReferalShowed = false;  // it was another player who has entered one
  promotionUsedCountMap_ = reply.user.promotionCountMap;
  refGrant_ = reply.user.refGrant;
}

void PromoController::OnReceiptGerRespnse(const ReceiptGetResponse& receipt) {
  if (!receipt.referral_data) return;
  SetReferralData(*receipt.referral_data);
  Run(ActionUpdateInviteFriendButton::Create());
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

bool PromoController::ClaimPromotionReward(PromotionType type, const std::string& code, const std::string& source) {
  if (type == PromotionType::LinkSharing && !IsReferralIncentivesEnabled()) return false;
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return false;
  RequestParams fields{{"pid", user->Pid}, {"type", fmt::format("{}", static_cast<int>(type))}, {"code", code}};
  if (!source.empty()) fields["source"] = source;
  QJLogger::Log(user->Pid + " User Sending Referal code to server");
  Start(NetworkController::PostRequest<EarnChipsResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/earn/chips", std::move(fields),
      {this, [this, isErrorShown = std::exchange(ShouldShowErrorPopup, true)](
                 ResponsePayload<EarnChipsResponse>& reply) { OnClaimed(reply, isErrorShown); }},
      {.validateChecksum = false}));
  return true;
}

// Money for a friend's code is told by a popup; what was collected is shown by the popup of referrals.
void PromoController::OnClaimed(ResponsePayload<EarnChipsResponse>& reply, bool isErrorShown) {
  UserController& users = UserController::Instance();
  if (!users.User()) return;
  if (reply.Success && reply.Payload && !reply.Payload->type.empty()) {
    const EarnChipsResponse& claim = *reply.Payload;
    const PromotionType type = static_cast<PromotionType>(KeyNumber(claim.type));
    const Balance won{.coins = std::clamp<std::int64_t>(claim.chips, 0, kMostMoney),
                      .cash = std::clamp<std::int64_t>(claim.gems, 0, kMostMoney)};
    if (won.coins > 0) users.OnCoinsGrant(won.coins);
    if (type == PromotionType::LinkSharing) {
      if (won.cash > 0) users.OnCashGrant(won.cash);
      if (claim.referral_data) OnReferralCollected.Raise(*claim.referral_data);
    } else if (claim.type != "-1") {
      IsReferalShowed = true;
      Run(ActionShowGenericPopup::Create(
          "SUCCESS_TOKEN", fmt::format("{} {}", won.coins, LanguageManager::Instance().GetText("SUCCESS_MSG_TOKEN")),
          {.primaryButtonText = "OKAY_TOKEN"}));
    }
    if (claim.referral_data) SetReferralData(*claim.referral_data);
    Run(ActionUpdateInviteFriendButton::Create());
    QJLogger::Log(users.User()->Pid + " User Recive Referal Bonus Sucess");
  } else {
    const bool isLost = reply.ErrorCode == NetworkController::RETURN_CODE_HOST_UNREACHABLE;
    if (isErrorShown && isLost) Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN"));
    if (isErrorShown && !isLost)
      Run(ActionShowGenericPopup::Create("WRONG_CODE_HEADING", "WRONG_CODE_MESSAGE",
                                         {.primaryButtonText = "OKAY_TOKEN"}));
    Telemetry::Count({"debug", 1, "referral_code", "claim_failed"});
    QJLogger::Log(users.User()->Pid + " User Recive Referal Bonus Failed");
  }
  users.FetchPlayerReceipt();  // it brings the things, and what a lost answer would have told
  OnPromotionClaimed.Raise();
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
  const std::string& own = TheUser().lucky_code;
  if (own.empty() || luckyKeyUrls_.contains(own) || links_[ShareType::LuckyKey].IsRunning()) return;
  const auto keep = [this, own](const std::string& url, ShareType) {
    if (!url.empty()) luckyKeyUrls_[own] = url;
  };
  links_[ShareType::LuckyKey] =
      ShareLinkController::Instance().GetSharableReferralLink({this, keep}, ShareType::LuckyKey, own);
}

std::string PromoController::GetLuckyKeyUrl() const {
  const std::string& own = TheUser().lucky_code;
  const auto found = luckyKeyUrls_.find(own);
  if (found != luckyKeyUrls_.end()) return found->second;
  return fmt::format("{}?lk={}", ConfigurationController::Instance().BaseConfiguration().ReferralDynamicLink, own);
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
