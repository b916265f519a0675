#pragma once
// Fragments that the store sells for coins or cash, for some time.

#include <cstdint>
#include <string>

#include "engine/Json.h"
#include "foundation/OrderedMap.h"

// One of the offers.
struct FragmentCardProperties {
  struct Price {
    std::string purchaseWith;  // "coins" or "cash"
    int amount = 0;

    FIELDS(purchaseWith, amount)
  };

  int maxOpenCount = 0, openCount = 0;  // how often he can buy it, -1 for always, and has
  int fragments = 0;                    // that he gets each time
  Price purchaseInfo;

  bool IsLimited() const { return maxOpenCount != -1; }

  void Deserialize(const engine::Json& data);
};

// All of them. An offer is found by what it is for, "dice_12", and how rare that is, "EPIC"; one that there isn't
// costs and gives nothing.
struct FragmentOnStoreConfig {
  std::int64_t expiry = 0;                                                             // ms since 1970
  OrderedMap<std::string, OrderedMap<std::string, FragmentCardProperties>> fragments;  // by rarity
  bool toolTip = false;                                                                // he is to be told of them

  void loadFragmentOnStoreConfig(const engine::Json& configMeta);  // what it leaves out stays
  std::int64_t getFragmentCardExpiry() const { return expiry; }

  FragmentCardProperties::Price getFragmentPurchaseInfo(const std::string& assetId, const std::string& rarity) const;
  int getFragmentPurchasable(const std::string& assetId, const std::string& rarity) const;
  int getFragmentCardBuyCountRemaining(const std::string& assetId, const std::string& rarity) const;
  bool isFragmentBuyLimitReached(const std::string& rarity, const std::string& assetId) const;
  void incrementFragmentBuyCount(const std::string& rarity, const std::string& assetId);

  bool shouldShowFragmentOnStoreToolTip() const { return toolTip; }
  void disableFragmentOnStoreToolTip() { toolTip = false; }

 private:
  const FragmentCardProperties* Find(const std::string& rarity, const std::string& assetId) const;
};
