#include "social/PromoController.h"

#include "actions/AbstractAction.h"
#include "config/ConfigurationController.h"
#include "config/ExperimentController.h"
#include "foundation/Clock.h"
#include "foundation/QJLogger.h"
#include "foundation/Telemetry.h"
#include "lobby/LevelUpSteps.h"
#include "lobby/LobbySteps.h"
#include "player/Receipts.h"
#include "player/UserController.h"
#include "player/UserDocument.h"
#include "session/GameController.h"
#include "social/InviteSteps.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"

template void AbstractController<PromoController>::Make();

void PromoController::OnUserGetResponse(const UserGetResponse& reply) {
  if (SessionController::Instance().ShowNotParseOfflineUserDoc()) return;
  if (std::exchange(pid_, reply.user.pid) != reply.user.pid) {
    IsReferalShowed = false;
    refFriendName_ = refFriendSnuid_ = refFriendPid_ = "";
    links_.Stop();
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
  if (!UserController::GetCurrentUser() || !SceneController::Instance().IsInLobby() ||
      GameController::Instance().IsJoiningRoom())
    return;
  if (checkRefCode) ClaimWaitingCode();
  if (!refFriendName_.empty()) {
    const ActionPtr tell = AtOnce("CongratulateOnFriend", [] { Instance().CongratulateOnFriend(); });
    Run(ActionShowInTurn::Create(LobbyTurn::Reward, tell));
  }
  OfferServerPopup();
}

void PromoController::CongratulateOnFriend() {
  if (refFriendName_.empty()) return;
  QJLogger::Log(TheUser().Pid + " Recived Referal bonus from friend id: " + refFriendSnuid_);
  Telemetry::Count({"popup", 1, "show", "24", "back_to_lobby"});
  const InvitableFriend* who = TheUser().MyFriends.getFriendByPid(refFriendPid_);
  Run(ActionShowCongratulationsPopUp::Create(who ? who->Snuid : refFriendSnuid_, std::exchange(refFriendName_, ""),
                                             refGrant_, who ? who->SnAvatarId : -1));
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

bool PromoController::IsReferralIncentivesEnabled() const {
  return Variant(ExperimentController::ExperimentNames::PARCHISI_REFERRAL_INCENTIVES) > 1;
}
bool PromoController::IsPromoSharingEnabled() const {
  return Variant(ExperimentController::ExperimentNames::PARCHISI_PROMOTE_SHARE) > 1;
}

void PromoController::SetReferralLinks() {
  if (IsReferralIncentivesEnabled() || IsPromoSharingEnabled()) links_.Fetch(*this);
}
