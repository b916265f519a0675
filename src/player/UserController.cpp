#include "player/UserController.h"

#include "ads/AdSteps.h"
#include "ads/AdsController.h"
#include "ads/BannerAdsController.h"
#include "challenges/DailyChallengeController.h"
#include "challenges/MiniEventController.h"
#include "challenges/QuestController.h"
#include "challenges/TaskProgressionController.h"
#include "chests/InventoryController.h"
#include "config/ExperimentController.h"
#include "foundation/DaruCache.h"
#include "foundation/Identity.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbySteps.h"
#include "lobby/NotificationBadges.h"
#include "minigames/DiceLandController.h"
#include "player/OfflineDocController.h"
#include "player/PostUser.h"
#include "player/Receipts.h"
#include "session/GameController.h"
#include "startup/SessionController.h"
#include "store/PiggyController.h"

template void AbstractController<UserController>::Make();

// ---- The player

UserModel* UserController::GetCurrentUser() { return HasInstance() ? Instance().User() : nullptr; }

const UserModel& TheUser() {
  static const UserModel none;
  const UserModel* user = UserController::GetCurrentUser();
  return user ? *user : none;
}

void UserController::Initialize() { LoadCachedUser(); }

void UserController::LoadCachedUser() {
  const bool isSaved = !DaruCache::UserModel().empty();
  if (isSaved) user_ = OfflineDocController::SavedUser();
  if (user_) return;
  if (DaruCache::Pid().empty()) {
    user_ = BuildOfflineUserModel();
  } else if (!isSaved && IsUpgradeScenario()) {  // one who can't be read comes back with his document
    user_ = std::make_unique<UserModel>();
    user_->BuildUserModelFromCocosCache();
    user_->Flush();
  }
}

bool UserController::IsUpgradeScenario() {
  if (!isUpgrade_) isUpgrade_ = !user_ && !DaruCache::Pid().empty();
  return *isUpgrade_;
}

void UserController::UpdatePersistantUserInfo() {
  if (user_) user_->Flush();
}

std::unique_ptr<UserModel> UserController::BuildOfflineUserModel() {
  auto user = std::make_unique<UserModel>();
  user->Pid = Utils::GenerateOfflinePid();
  user->Name = Utils::GenerateOfflineRandomName();
  user->Coins = 1500;
  return user;
}

// ---- Money and experience

void UserController::UpdatePlayerEconomy(std::int64_t coins, std::int64_t cash) {
  if (!user_) return;
  coins = std::min(coins, kMostMoney);
  cash = std::min(cash, kMostMoney);
  EconomyUpdateEventArgs update{.CoinsUpdated = coins >= 0, .CashUpdated = cash >= 0};
  if (update.CoinsUpdated) update.PrevCoinsValue = std::exchange(user_->Coins, coins);
  if (update.CashUpdated) update.PrevCashValue = std::exchange(user_->Cash, cash);
  Run(ActionUpdateLobbyHudCashCoin::Create(coins, cash, -1));
  OnEconomyUpdated.Raise(update);
}

void UserController::Spend(std::int64_t coins, std::int64_t cash) {
  isReceiptOutdated_ |= receiptFetchInProgress_;
  if (user_)
    UpdatePlayerEconomy(std::max<std::int64_t>(0, user_->Coins - coins), std::max<std::int64_t>(0, user_->Cash - cash));
}

void UserController::OnCoinsGrant(std::int64_t coins) {
  if (user_) UpdatePlayerEconomy(user_->Coins + coins, -1);
}
void UserController::OnCashGrant(std::int64_t cash) {
  if (user_) UpdatePlayerEconomy(-1, user_->Cash + cash);
}
void UserController::OnXpGrant(std::int64_t xp) {
  if (!user_) return;
  user_->Xp += xp;
  Run(ActionUpdateLobbyHud::Create(-1));
}

bool UserController::IsInsufficientCurrency(std::string_view currencyType, double price) const {
  if (!user_) return false;
  return (currencyType == "cash" && static_cast<double>(user_->Cash) < price) ||
         (currencyType == "coins" && static_cast<double>(user_->Coins) < price);
}

// ---- What a popup shows piece by piece

void UserController::ShowLater(const Balance& granted) {
  if (!user_) return;
  user_->ToShow = user_->ToShow + granted;
  user_->Flush();
}

void UserController::Show(const Balance& granted) {
  if (!user_) return;
  auto take = [](std::int64_t amount, std::int64_t& from) {
    const std::int64_t part = std::clamp<std::int64_t>(amount, 0, std::max<std::int64_t>(0, from));
    from -= part;
    return part;
  };
  const Balance part{take(granted.coins, user_->ToShow.coins), take(granted.cash, user_->ToShow.cash),
                     take(granted.xp, user_->ToShow.xp)};
  if (part.coins || part.cash) UpdatePlayerEconomy(user_->Coins + part.coins, user_->Cash + part.cash);
  if (part.xp) OnXpGrant(part.xp);
  if (part.coins || part.cash || part.xp) user_->Flush();
}

void UserController::TakeBalance(const Balance& told, const Balance& next) {
  if (!user_) return;
  isReceiptOutdated_ |= receiptFetchInProgress_;  // it may not know of this yet
  auto less = [](std::int64_t amount, std::int64_t toShow, std::int64_t more) {
    if (amount < 0) return std::int64_t(-1);
    return std::max<std::int64_t>(0, std::min(amount, kMostMoney) - toShow - std::clamp(more, -kMostMoney, kMostMoney));
  };
  if (told.xp >= 0) user_->Xp = less(told.xp, user_->ToShow.xp, next.xp);
  UpdatePlayerEconomy(less(told.coins, user_->ToShow.coins, next.coins),
                      less(told.cash, user_->ToShow.cash, next.cash));
}

// ---- Receipt

namespace {

// Telemetry counts in small numbers.
int Clamped(std::int64_t count) {
  return static_cast<int>(std::min<std::int64_t>(count, std::numeric_limits<int>::max()));
}

}  // namespace

void UserController::FetchPlayerReceipt() {
  if (!user_ || SessionController::Instance().OnlineLoginInProgress()) return;
  if (user_->Pid == Utils::GenerateOfflinePid()) return OnReceiptFetch.Raise(true);  // no server knows him yet
  if (receiptFetchInProgress_) {
    isReceiptOutdated_ = true;
    return;
  }
  receiptFetchInProgress_ = true;
  user_->SetReceipt("");
  PostUser<ReceiptGetResponse>(*this, "/receipt/get", {}, {this, [this](auto& reply) {
                                                             receiptFetchInProgress_ = false;
                                                             if (!user_) return;
                                                             const bool isGood = reply.Success && reply.Payload;
                                                             if (isGood) TakeReceipt(*reply.Payload);
                                                             if (std::exchange(isReceiptOutdated_, false))
                                                               return FetchPlayerReceipt();
                                                             OnReceiptFetch.Raise(!isGood);
                                                           }});
}

// Features take their part here once they are built, in this order: referral and rating popups, daily bonus (which
// keeps back what its popup is to grant), achievements, jackpot; once the money is in, promotions.
void UserController::TakeReceipt(const ReceiptGetResponse& receipt) {
  user_->SetReceipt(receipt.Receipt);
  user_->inbox_virals = receipt.inbox_virals;
  user_->UpdateLiveServers(receipt.gameServerMapping);
  user_->globalAddress = receipt.liveServerAddress;
  if (!receipt.daruBets.empty()) user_->daruBets = receipt.daruBets;
  user_->popupData = receipt.popupData;
  user_->gamesPlayedTimestampQueue = receipt.gamesPlayedTimestampQueue;
  user_->sn_avatar_id = receipt.avatarId;
  InventoryController::Instance().UpdateInventory(receipt.questInventory, true);
  if (receipt.piggy_wallet > 0) user_->piggy_wallet = receipt.piggy_wallet;
  PiggyController::Instance().SetPiggyResetTimer(receipt.piggy_reset_timer, receipt.piggy_timer_level);
  ShouldShowReferralPopup |= receipt.shouldShowReferralPopup;
  if (ExperimentController::Instance().GetVariantForExperiment(ExperimentNames::PARCHISI_LOAD_INTERSTITIAL_FIRST) <= 1)
    Run(ActionShowInterstitialAndReviewPopupOnLobbyLoad::Create(receipt.shouldShowRatingPopup,
                                                                receipt.dontShowInterstitial));
  AdsController::Instance().OnReceiptGetResponse(receipt);
  if (receipt.isEligibleForBannerAds)
    BannerAdsController::Instance().IsUserEligibleForBanner = *receipt.isEligibleForBannerAds;
  if (receipt.miniEventsData && MiniEventController::Instance().IsFeatureEligible())
    MiniEventController::Instance().SetMiniEventData(receipt.miniEventsData);
  DiceLandController::Instance().UpdateDiceLandProgress(receipt.diceLandProgress);
  Run(ActionUpdateNotifiactionBadge::Create(LobbySmallButtonType::TYPE_LUCKY));  // for the keys in his inbox
  const std::string coins = fmt::format("{}", receipt.Coins), before = fmt::format("{}", user_->Coins);
  if (GameController::HasInstance() && GameController::Instance().IsJoiningRoom() && receipt.Coins != user_->Coins)
    Telemetry::Count({"debug", 1, "player_chips", "mismatch", coins, before});
  Telemetry::Count({"debug", Clamped(receipt.Coins), "cb_coins", before, "receipt"});
  // One that was asked for before the last change may not know of it.
  if (isReceiptOutdated_) return;
  QuestController::Instance().TakeReceipt(receipt);
  TakeBalance({receipt.Coins, receipt.Cash, receipt.xp.value_or(-1)});
  if (!receipt.dailyChallengeData.tasks.empty() && DailyChallengeController::Instance().IsFeatureEligible())
    DailyChallengeController::Instance().OnDailyChallengeResponse(receipt.dailyChallengeData);
  TaskProgressionController::Instance().ProcessTaskProgress(receipt.taskProgress);
}
