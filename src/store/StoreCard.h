#pragma once
// A card of the store: a pack of coins or cash for real money, or something to collect.

#include "engine/Component.h"
#include "store/StoreRecords.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class ColorButton;
class FirstTimePurchase;
class ItemPicture;
struct PackConfig;

// What a pack gives, beside the others of its kind.
struct PackRank {
  bool isBest = false;      // the most for the money
  int extraPercentage = 0;  // more than the smallest gives for the same money
  int order = 0, count = 1;
};

class BuyPopupCardnew : public engine::Component {
 public:
  void ShowPack(const PackInfo& info, const PackConfig& pack, const PackRank& rank);
  void ShowItem(const NewStoreConfig& config);

  const std::string& PackageId() const { return packageId_; }
  void OnPurchaseEnd(bool isBought);

 private:
  void ShowTags(const PackInfo& info, const PackRank& rank);
  void ShowAmount(std::int64_t amount, int extraPercentage);
  void ShowPrice(const std::string& purchaseType, const std::vector<double>& prices);
  void OnBuyClicked();
  void OnPicture();
  void BuyFromPurse();

  engine::Ref<engine::Image> rim, stage, picture, currency;
  engine::Ref<ItemPicture> item;
  engine::Ref<engine::Label> name, amount, before, moreText, tagText, price;
  engine::Ref<engine::Entity> more, tag, owned;
  engine::Ref<FirstTimePurchase> bonus;
  engine::Ref<ColorButton> buyButton;

  std::string packageId_, purchaseType_;
  std::int64_t price_ = 0;  // in coins or cash
  bool isCoins_ = false;

  OPERATIONS(OnBuyClicked, OnPicture)
  FIELDS(rim, stage, picture, currency, item, name, amount, before, moreText, tagText, price, more, tag, owned, bonus,
         buyButton)
};
