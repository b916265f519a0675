#include "store/FragmentOffers.h"

#include "foundation/Clock.h"
#include "foundation/KeyTables.h"

void FragmentCardProperties::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"maxBuyCount", maxOpenCount},
                     {"openCount", openCount},
                     {"fragments", fragments},
                     {"purchaseInfo", purchaseInfo}});
}

void FragmentOnStoreConfig::loadFragmentOnStoreConfig(const engine::Json& configMeta) {
  if (!configMeta.IsObject()) return;
  if (configMeta["fragments"].IsObject()) fragments.clear();
  std::int64_t left = expiry - Utils::MillisecondsNow();
  ReadFitting(configMeta, {{"expiry", left}, {"fragments", fragments}, {"toolTip", toolTip}});
  expiry = Utils::MillisecondsFromNow(left);
}

const FragmentCardProperties* FragmentOnStoreConfig::Find(const std::string& rarity, const std::string& assetId) const {
  const auto offers = fragments.find(rarity);
  if (offers == fragments.end()) return nullptr;
  const auto offer = offers->second.find(assetId);
  return offer == offers->second.end() ? nullptr : &offer->second;
}

FragmentCardProperties::Price FragmentOnStoreConfig::getFragmentPurchaseInfo(const std::string& assetId,
                                                                             const std::string& rarity) const {
  const FragmentCardProperties* offer = Find(rarity, assetId);
  return offer ? offer->purchaseInfo : FragmentCardProperties::Price();
}

int FragmentOnStoreConfig::getFragmentPurchasable(const std::string& assetId, const std::string& rarity) const {
  const FragmentCardProperties* offer = Find(rarity, assetId);
  return offer ? offer->fragments : 0;
}

int FragmentOnStoreConfig::getFragmentCardBuyCountRemaining(const std::string& assetId,
                                                            const std::string& rarity) const {
  const FragmentCardProperties* offer = Find(rarity, assetId);
  return offer ? offer->maxOpenCount - offer->openCount : 0;
}

bool FragmentOnStoreConfig::isFragmentBuyLimitReached(const std::string& rarity, const std::string& assetId) const {
  const FragmentCardProperties* offer = Find(rarity, assetId);
  return offer && offer->IsLimited() && getFragmentCardBuyCountRemaining(assetId, rarity) < 1;
}

void FragmentOnStoreConfig::incrementFragmentBuyCount(const std::string& rarity, const std::string& assetId) {
  const FragmentCardProperties* offer = Find(rarity, assetId);
  if (offer && offer->IsLimited()) ++fragments[rarity][assetId].openCount;
}
