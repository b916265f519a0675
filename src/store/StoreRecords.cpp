#include "store/StoreRecords.h"

#include "foundation/KeyTables.h"
#include "foundation/Questions.h"

using engine::Json;

void GrantDetails::Deserialize(const Json& data) { ReadFitting(data, {{"chips", Chips}, {"gems", Gems}}); }

void PackInfo::Deserialize(const Json& data) {
  ReadFitting(data, {{"packId", PackId},
                     {"grantDetails", GrantDetails},
                     {"firstTimePurchaseBonus", FirstTimePurchaseBonus},
                     {"isPopular", IsPopular}});
  for (int* bonus : {&FirstTimePurchaseBonus.Chips, &FirstTimePurchaseBonus.Gems}) *bonus = std::max(*bonus, 0);
}

GrantDetails PackInfo::GetTotalGrantDetails() const {
  return {GrantDetails.Chips + FirstTimePurchaseBonus.Chips, GrantDetails.Gems + FirstTimePurchaseBonus.Gems};
}

void NewStoreConfig::Deserialize(const Json& data) {
  ReadFitting(data, {{"type", type},
                     {"pkg_id", pkg_id},
                     {"product_link", product_link},
                     {"purchase_type", purchase_type},
                     {"price", price},
                     {"image", image},
                     {"assetBundle", assetBundle},
                     {"product_name", product_name},
                     {"grantItems", grantItems},
                     {"background_image", Background_Image},
                     {"black_overlay", Black_Overlay}});
}

void StorePricingModel::Deserialize(const Json& data) {
  ReadFitting(data, {{"coinsPackInfos", CoinsPackInfos}, {"gemsPackInfos", GemsPackInfos}});
}

void StoreTagConfig::StoreTag::Deserialize(const Json& data) { ReadFitting(data, {{"cash", Cash}, {"coin", Coin}}); }

void StoreTagConfig::Deserialize(const Json& data) {
  ReadFitting(data, {{"best_value", BestValue}, {"most_bought", MostBought}});
}

void StoreDiscountConfig::DiscountData::Deserialize(const Json& data) {
  ReadFitting(data, {{"crossPrice", CrossedPrice}, {"offerPercent", OfferPercent}});
}

void StoreDiscountConfig::Deserialize(const Json& data) { ReadFitting(data, DiscountConfig); }

void StarterPack::Deserialize(const Json& data) {
  ReadFitting(data, {{"type", type_},
                     {"pkg_id", pkg_id_},
                     {"product_link", product_link_},
                     {"purchase_type", purchase_type_},
                     {"price", price_},
                     {"crossedPrice", crossPrice_},
                     {"image", image_},
                     {"assetBundle", assetBundle_},
                     {"product_name", product_name},
                     {"noADs", noAds_},
                     {"noAdsTimer", noAdsTimer_},
                     {"percentOffer", percentOffer_},
                     {"grantItems", grantItems},
                     {"crossedPricePkgID", crossedPricePkgID}});
}

bool StarterPack::IsUnlimited() { return Ask().variant("pawnmere_starter_pack_v3") == 3; }

int StarterPack::GetPercentOffer(std::size_t currency) const {
  if (currency >= price_.size() || currency >= crossPrice_.size()) return percentOffer_;
  const double crossed = crossPrice_[currency], current = price_[currency];
  if (crossed <= 0 || current <= 0) return percentOffer_;
  return static_cast<int>(std::nearbyint((crossed - current) / current * 100 / 50)) * 50;
}

void PiggyWalletConfig::Deserialize(const Json& data) {
  ReadFitting(data, {{"minLevel", minLevel},
                     {"maxLevel", maxLevel},
                     {"defaultVal", defaultVal},
                     {"maxVal", maxVal},
                     {"price", price},
                     {"pkgId", pkgId}});
}
