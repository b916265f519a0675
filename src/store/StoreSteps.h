#pragma once
// Steps of the store. They run as soon as they are submitted.

#include <cstdint>
#include <string>

#include "actions/IAction.h"

enum class InventoryCardType;
struct CashUpdateInfo;
struct CoinsUpdateInfo;
struct SequentialGrant;

// The player wants to spend more than he has: offers a pack that covers it, or a video for coins. The caller then stops
// what it was about to do. The context is for telemetry, "powerup".
namespace ActionShowInsufficientFundsPopup {
ActionPtr Create(const std::string& currency, std::int64_t triedAmount, bool watchAd = false,
                 const std::string& context = "");
}

// Asks before something for the collection is bought out of the purse.
namespace ActionConfirmPurchase {
ActionPtr Create(InventoryCardType type, const std::string& assetId, const engine::Callback<>& buy);
}

// Opens the store, at the section "coins", "cash", "items", "bundles", "dailyDeals" or "noAdsPack" if one is named, and
// at that bundle.
namespace ActionShowStore {
ActionPtr Create(const std::string& currencyType = "", const std::string& bundle = "");
}
// The lobby's badges show whether there is something new in it.
namespace ActionShowStoreHighlight {
ActionPtr Create();
}

// ---- Offers that come by themselves in the lobby

// The one to a new player; nothing without it.
namespace ActionShowStarterPackPromo {
ActionPtr Create();
}
// To switch off the ads, or to do so again before the time is over.
namespace ActionShowNoAdsPopup {
ActionPtr Create(bool isReminder);
}

// What has just been bought. The money must not be in the balance yet; see UserController::ShowLater.
namespace ActionShowStoreRewardPopup {
ActionPtr Create(const std::string& packageId, const std::string& assetType, const std::string& assetId,
                 std::int64_t cash, std::int64_t coins, const std::string& rewardType = "none",
                 bool isFirstTimePurchase = false);
ActionPtr Create(SequentialGrant grant, bool isFirstTimePurchase);  // up to five things, side by side
}  // namespace ActionShowStoreRewardPopup

// ---- Money that the server has granted by itself: joins the balance and is shown, once for each transaction.
namespace ActionShowCoinsUpdate {
ActionPtr Create(const CoinsUpdateInfo& info);
}
namespace ActionShowCoinsCashUpdate {
ActionPtr Create(const CoinsUpdateInfo& info);
ActionPtr Create(const CashUpdateInfo& info);
}  // namespace ActionShowCoinsCashUpdate

// How a payment has ended, or what was granted: type 2 for coins, 4 for cash. With neither it has failed: it is still
// on its way when there is a price, else it can be tried again.
namespace ActionShowPaymentValidatePopup {
ActionPtr Create(int type, const std::string& packageID, std::int64_t coins, std::int64_t cash,
                 const std::string& price);
}

// After a purchase: nothing is missing any more.
namespace ActionUpdatePayment {
ActionPtr Create();
}
