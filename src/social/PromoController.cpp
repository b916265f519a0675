#include "social/PromoController.h"

#include "config/ConfigurationController.h"
#include "config/DownloadManager.h"
#include "config/ExperimentController.h"
#include "engine/Files.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "foundation/KeyTables.h"
#include "foundation/Numbers.h"
#include "foundation/QJLogger.h"
#include "foundation/Telemetry.h"
#include "foundation/Texts.h"
#include "inventory/InventoryRecords.h"
#include "inventory/InventorySteps.h"
#include "lobby/LevelUpSteps.h"
#include "lobby/LobbySteps.h"
#include "lobby/NotificationBadges.h"
#include "localisation/LanguageManager.h"
#include "pass/VorlPassSteps.h"
#include "player/Receipts.h"
#include "player/UserController.h"
#include "player/UserDocument.h"
#include "popups/ActionShowGenericPopup.h"
#include "popups/PopupSteps.h"
#include "profile/ProfilePicDownloadController.h"
#include "protocol/NetworkController.h"
#include "protocol/UserApiController.h"
#include "session/GameController.h"
#include "social/FriendController.h"
#include "social/InviteSteps.h"
#include "social/PromoSteps.h"
#include "social/ShareLinkController.h"
#include "social/ViralController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"
#include "store/StoreSteps.h"

template void AbstractController<PromoController>::Make();

namespace {

enum Kind { kText = 1, kPicture = 2 };

void InTurn(const char* name, LobbyTurn turn, std::function<void()> show) {
  Run(ActionShowInTurn::Create(turn, AtOnce(name, show)));
}

bool HasVariant(const char* experiment) {
  return ExperimentController::Instance().GetVariantForExperiment(experiment) > 1;
}

template <class T>
bool IsLost(const ResponsePayload<T>& reply) {
  return reply.ErrorCode == NetworkController::RETURN_CODE_HOST_UNREACHABLE;
}

}  // namespace

void PromoController::OnUserGetResponse(const UserGetResponse& reply) {
  if (SessionController::Instance().ShowNotParseOfflineUserDoc()) return;
  if (std::exchange(pid_, reply.user.pid) != reply.user.pid) {
    IsReferalShowed = false;
    refFriendName_ = refFriendSnuid_ = refFriendPid_ = "";
    for (auto& [type, link] : std::exchange(links_, {})) link.Stop();
  }
  hideReferralCode_ = reply.user.hideReferralCode;
  promotionUsedCountMap_ = reply.user.promotionCountMap;
  refGrant_ = reply.user.refGrant;
  TakeFriend(reply.user.friendRefCodeData);
}

void PromoController::OnReceiptGerRespnse(const ReceiptGetResponse& receipt) {
  TakeFriend(receipt.friendRefCodeData);
  if (!receipt.referral_data) return;
  SetReferralData(*receipt.referral_data);
  Run(ActionUpdateInviteFriendButton::Create());
}

// The servers tell of each once.
void PromoController::TakeFriend(const RefFriendData& who) {
  if (who.refDataName.empty()) return;
  refFriendName_ = who.refDataName;
  refFriendSnuid_ = who.refDataSnuid;
  refFriendPid_ = who.refDataPid;
}

void PromoController::CheckAndShowPromoPopup(bool checkRefCode) {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user || !SceneController::Instance().IsInLobby() || GameController::Instance().IsJoiningRoom()) return;
  if (checkRefCode) ClaimWaitingCode();
  if (!refFriendName_.empty())
    InTurn("CongratulateOnFriend", LobbyTurn::Reward, [] { Instance().CongratulateOnFriend(); });
  if (CanShow(user->popupData))
    InTurn("ShowPromoPopup", LobbyTurn::Offer, [] {
      const PromoData& promo = TheUser().popupData;  // he may have seen it by now
      if (CanShow(promo)) Run(ActionShowPromoPopup::Create(promo));
    });
  else if (user->popupData.type == kPicture)
    DownloadPicture(user->popupData);
}

void PromoController::CongratulateOnFriend() {
  if (refFriendName_.empty()) return;
  QJLogger::Log(TheUser().Pid + " Recived Referal bonus from friend id: " + refFriendSnuid_);
  Telemetry::Count({"popup", 1, "show", "24", "back_to_lobby"});
  const InvitableFriend* who = TheUser().MyFriends.getFriendByPid(refFriendPid_);
  Run(ActionShowCongratulationsPopUp::Create(who ? who->Snuid : refFriendSnuid_, std::exchange(refFriendName_, ""),
                                             refGrant_, who ? who->SnAvatarId : -1));
}

// ---- Codes from links

void PromoController::OnLuckyKeyCode(const std::string& code) {
  luckyKeyCode_ = {code};
  Telemetry::Count({"button", 1, "link_clicked", "lucky_key", code});
}

void PromoController::OnWhatsappLinkCode(const std::string& code, const std::string& source) {
  if (!UserController::GetCurrentUser() || !CanEnterCode()) return;
  whatsAppCode_ = {code, source};
  Telemetry::Count({"button", 1, "link_clicked", "referrals", code, source});
}

void PromoController::OnFacebookLink(const std::string& requestId) {
  if (UserController::GetCurrentUser()) fbRequestId_ = {requestId};
}

bool PromoController::canShowFtueOnLobby() const {
  return DaruCache::ReferralCode().empty() && !canClaimWhatsAppReferral() && !canClaimLuckyKey();
}

// One at a time, the key first. No server knows a player who was made on this device.
void PromoController::ClaimWaitingCode() {
  if (SessionController::Instance().State() != LoginState::LOGGED_IN) return;
  if (const std::string code = DaruCache::ReferralCode(); !code.empty()) {
    tableCode_ = {.text = code, .isQuiet = true};  // he came for the table
    DaruCache::SetReferralCode("");
  }
  if (canClaimLuckyKey()) return ClaimKey(std::exchange(luckyKeyCode_, {}));
  for (Code* one : {&tableCode_, &whatsAppCode_, &fbRequestId_}) {
    if (one->text.empty() || (one == &fbRequestId_ && TheUser().Snid == 0)) continue;
    const Code code = std::exchange(*one, {});
    if (CanEnterCode()) return void(Claim(PromotionType::WhatsApp, code, one));
  }
}

// Without an answer the code waits for the next visit, unless a newer one has come. It may have been booked all the
// same, and would be refused then.
void PromoController::TellFailure(bool isLost, const Code& code, Code* home) {
  if (isLost && home && home->text.empty()) *home = {code.text, code.source, true};
  if (code.isQuiet) return;
  const bool isCollect = code.text.empty();  // of what friends have brought
  Tell(isLost      ? ActionShowGenericPopup::Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN")
       : isCollect ? ActionShowGenericPopup::Create("ERROR_POPUP_TITLE", "CHEST_SERVER_ERROR")
                   : ActionShowGenericPopup::Create("WRONG_CODE_HEADING", "WRONG_CODE_MESSAGE",
                                                    {.primaryButtonText = "OKAY_TOKEN"}),
       home);
}

// What he has asked for by a tap is answered at once.
void PromoController::Tell(const ActionPtr& popup, const Code* home) {
  Run(home ? ActionShowNext::Create(popup) : popup);
}

// ---- Lucky keys

void PromoController::ClaimKey(const Code& code) {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  QJLogger::Log(user->Pid + " User claiming lucky key, from: " + code.text);
  Start(NetworkController::PostRequest<LuckyKeyClaimResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/user/claimluckycard",
      {{"pid", user->Pid}, {"luckyRefCode", code.text}},
      {this,
       [this, code, pid = user->Pid](ResponsePayload<LuckyKeyClaimResponse>& reply) {
         if (TheUser().Pid == pid) OnKeyClaimed(reply, code);  // else another one has come
       }},
      {.validateChecksum = false}));
}

void PromoController::OnKeyClaimed(ResponsePayload<LuckyKeyClaimResponse>& reply, const Code& code) {
  UserController& users = UserController::Instance();
  UserModel* user = users.User();
  if (!user) return;
  users.FetchPlayerReceipt();  // one that is older than the key would take it away
  if (!reply.Success) return TellFailure(IsLost(reply), code, &luckyKeyCode_);
  const LuckyKeyClaimResponse& claim = *reply.Payload;
  static constexpr FixedMap<std::string_view, const char*, 3> kAnswers{
      {{{"1", "valid"}, {"2", "claimed"}, {"3", "expired"}}}};
  Telemetry::Count(
      {"button", 1, "link_clicked", "lucky_key", "response", kAnswers.Get(claim.luckyResponse, "unknown")});
  if (claim.luckyResponse != "1") return;
  // It is claimed once he has seen the key.
  if (!claim.sender_ref_code.empty()) OnWhatsappLinkCode(claim.sender_ref_code, "lucky_key_link");
  user->inbox_virals = InboxViralData::OnlyKeys(claim.inbox_virals);
  Run(ActionUpdateNotifiactionBadge::Create(LobbySmallButtonType::TYPE_LUCKY));
  if (claim.sender_friend && claim.sender_add_friend)
    FriendController::Instance().AddInGameFriend(*claim.sender_friend, claim.sender_friend->Coins);
  else if (claim.sender_friend)
    FriendController::Instance().SetTemporaryFriend(*claim.sender_friend);
  Run(ActionShowNext::Create(ActionShowPopup::Create(POPUPS.LUCKY_CHEST_POPUP)));
}

// ---- Popups that the server defines

std::string PromoController::PictureOf(const PromoData& promo) {
  const bool isName = ProfilePicDownloadController::IsFileName(promo.image_url);
  return isName ? fmt::format("promotions/{}.png", promo.image_url) : "";
}

bool PromoController::CanShow(const PromoData& promo) {
  if (promo.type != kPicture) return promo.type == kText;
  const std::string file = PictureOf(promo);
  return !file.empty() && engine::Files::Exists(file);
}

// It is tried again at the next check.
void PromoController::DownloadPicture(const PromoData& promo) {
  const std::string file = PictureOf(promo);
  if (file.empty()) return;
  DownloadRequest request{
      .Url =
          fmt::format("{}/assets/base/resources-hd/{}.png",
                      ConfigurationController::Instance().BaseConfiguration().CloudfrontBaseAddress, promo.image_url),
      .FileDestination = file,
      .Priority = DownloadPriority::SUPPORT,
      .Retries = 1,
      .MetaInfo = promo.image_url};
  request.OnSuccess.push_back({this, [this](const DownloadRequest&) { CheckAndShowPromoPopup(false); }});
  DownloadManager::Instance().Enqueue(std::move(request));
}

void PromoController::OnPromoUIActionTrigger(const PromoData& promo) {
  std::vector<std::string> way = Utils::Split(promo.url, '/');  // begins with the empty text
  if (way.size() < 2) return;
  way.resize(4);
  if (way[1] == "inventory") {
    const InventoryCardType tab = CardTypeOf(way[2]);
    Run(ActionShowInventoryPopup::Create(tab == InventoryCardType::NONE ? InventoryCardType::DICE : tab));
  }
  if (way[1] == "store") Run(ActionShowStore::Create(way[2], way[3]));
  if (way[1] == "goldpass") Run(ActionShowVorlPassPurchasePopup::Create("promo_popup"));
}

void PromoController::ShowUpdatePromoPopup() {
  if (!SceneController::Instance().IsInLobby()) return;
  Run(ActionShowPromoPopup::Create({.type = kText,
                                    .action = 3,
                                    .title = "Update",
                                    .message = "UPDATE_MESSAGE_TOKEN",
                                    .url = ConfigurationController::Instance().BaseConfiguration().GoogleAppStoreLink,
                                    .button_text = "Update",
                                    .backButton = true,
                                    .showCross = true,
                                    .popup_name = "Update",
                                    .tracking_stat = "invite_notif"}));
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

bool PromoController::Claim(PromotionType type, const Code& code, Code* home) {
  if (type == PromotionType::LinkSharing && !IsReferralIncentivesEnabled()) return false;
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return false;
  RequestParams fields{{"pid", user->Pid}, {"type", static_cast<int>(type)}, {"code", code.text}};
  if (!code.source.empty()) fields["source"] = code.source;
  QJLogger::Log(user->Pid + " User Sending Referal code to server");
  Start(NetworkController::PostRequest<EarnChipsResponse>(
      UserApiController::Instance().getActiveApiUrl() + "/earn/chips", std::move(fields),
      {this,
       [this, code, home, pid = user->Pid](ResponsePayload<EarnChipsResponse>& reply) {
         if (TheUser().Pid == pid) OnClaimed(reply, code, home);
       }},
      {.validateChecksum = false}));
  return true;
}

// Money for a friend's code is told by a popup; what was collected is shown by the popup of referrals.
void PromoController::OnClaimed(ResponsePayload<EarnChipsResponse>& reply, const Code& code, Code* home) {
  UserController& users = UserController::Instance();
  if (!users.User()) return;
  if (reply.Success && !reply.Payload->type.empty()) {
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
      Tell(ActionShowGenericPopup::Create("SUCCESS_TOKEN",
                                          fmt::format("{} {}", Utils::GetLocaleNumber(won.coins),
                                                      LanguageManager::Instance().GetText("SUCCESS_MSG_TOKEN")),
                                          {.primaryButtonText = "OKAY_TOKEN"}),
           home);
    }
    if (claim.referral_data) SetReferralData(*claim.referral_data);
    Run(ActionUpdateInviteFriendButton::Create());
    QJLogger::Log(users.User()->Pid + " User Recive Referal Bonus Sucess");
  } else {
    TellFailure(IsLost(reply), code, home);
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

bool PromoController::IsReferralIncentivesEnabled() const {
  return HasVariant(ExperimentController::ExperimentNames::PARCHISI_REFERRAL_INCENTIVES);
}
bool PromoController::IsPromoSharingEnabled() const {
  return HasVariant(ExperimentController::ExperimentNames::PARCHISI_PROMOTE_SHARE);
}

void PromoController::SetReferralLinks() {
  if (!IsReferralIncentivesEnabled() && !IsPromoSharingEnabled()) return;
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
