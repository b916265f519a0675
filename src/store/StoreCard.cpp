#include "store/StoreCard.h"

#include "actions/ActionController.h"
#include "chests/InventoryController.h"
#include "chests/ItemPicture.h"
#include "config/ConfigurationController.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "foundation/ColorButton.h"
#include "foundation/Constants.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbyTap.h"
#include "localisation/QJLanguageSupport.h"
#include "startup/UserController.h"
#include "store/FirstTimePurchase.h"
#include "store/StoreController.h"
#include "store/StorePurchase.h"
#include "store/StoreSteps.h"

COMPONENT(BuyPopupCardnew)

namespace {

void Write(engine::Label& label, const char* token, const TextArguments& arguments = {}) {
  QJLanguageSupport::Of(label).UpdateTokenAndRefresh(token, arguments);
}

std::string Number(std::int64_t amount, bool isCoins) {
  return Utils::GetLocaleNumber(amount, {.compressToK = isCoins && amount > 99'999});
}

}  // namespace

// ---- Packs

void BuyPopupCardnew::ShowPack(const PackInfo& info, const PackConfig& pack, const PackRank& rank) {
  packageId_ = info.PackId;
  isCoins_ = info.GrantDetails.Chips > 0;
  stage->SetSprite(engine::Sprite::Find(isCoins_ ? "store/view-coins" : "store/view-cash"));
  if (const std::string art = "store/" + pack.image; engine::Sprite::Exists(art))
    picture->SetSprite(engine::Sprite::Find(art));
  name->entity().SetActive(false);
  ShowTags(info, rank);
  ShowPrice(ItemTypes::Money, pack.price);
}

// A bonus for the first purchase says more than any comparison.
void BuyPopupCardnew::ShowTags(const PackInfo& info, const PackRank& rank) {
  const GrantDetails& first = info.FirstTimePurchaseBonus;
  const int extra = isCoins_ ? first.Chips : first.Gems;
  const bool isFirst = extra > 0, isBest = rank.isBest && !isFirst, isPopular = !isFirst && !isBest && info.IsPopular;
  bonus->entity().SetActive(isFirst);
  if (isFirst) {
    bonus->SetText(extra);
    bonus->StartAnimation(rank.order, rank.count);
  }
  rim->SetSprite(engine::Sprite::Find(isBest ? "store/card-best" : "store/card"));
  tag->SetActive(isBest || isPopular);
  tag->Get<engine::Image>()->SetSprite(engine::Sprite::Find(isBest ? "store/tag-best" : "store/tag-popular"));
  tagText->SetTint(isBest ? engine::Color::Bytes(0x2A, 0x25, 0x50) : engine::Color::Bytes(0xFF, 0xFF, 0xFF));
  Write(*tagText, isBest ? "STORE_BEST_OFFER" : "STORE_POPULAR");

  const int percentage = isFirst || rank.extraPercentage <= 1 ? 0 : rank.extraPercentage;
  more->SetActive(percentage > 0);
  Write(*moreText, "MORE_TEXT_TOKEN", {{"NUM", fmt::format("{}%", percentage)}});
  ShowAmount(isCoins_ ? info.GrantDetails.Chips : info.GrantDetails.Gems, percentage);
}

// With what the same money would bring in the smallest pack struck through.
void BuyPopupCardnew::ShowAmount(std::int64_t granted, int extraPercentage) {
  amount->SetText(Number(granted, isCoins_));
  before->entity().SetActive(extraPercentage > 0);
  const float usual = static_cast<float>(granted) / (static_cast<float>(extraPercentage) / 100 + 1);
  before->SetText(Number(static_cast<std::int64_t>(usual / 5) * 5, isCoins_));
}

// ---- Things to collect

void BuyPopupCardnew::ShowItem(const NewStoreConfig& config) {
  packageId_ = config.pkg_id;
  for (const engine::Ref<engine::Entity>& one : {more, tag}) one->SetActive(false);
  bonus->entity().SetActive(false);
  amount->entity().Parent()->SetActive(false);
  name->SetText(config.product_name);
  for (const auto& [type, id] : config.grantItems)
    item->Show(InventoryController::GetInventoryTypeFromItemType(type), id);
  ShowPrice(config.purchase_type, config.price);
}

// ---- Buying

// The colour of the button says what it takes.
void BuyPopupCardnew::ShowPrice(const std::string& purchaseType, const std::vector<double>& prices) {
  purchaseType_ = purchaseType;
  const bool isCash = purchaseType == CURRENCY_TYPE::CASH, isPurse = isCash || purchaseType == CURRENCY_TYPE::COINS;
  price_ = isPurse && !prices.empty() ? static_cast<std::int64_t>(prices[0]) : 0;
  currency->entity().SetActive(isPurse);
  currency->SetSprite(engine::Sprite::Find(isCash ? "ui/cash" : "ui/coin"));
  if (purchaseType == ItemTypes::Free)
    Write(*price, "FREE");
  else
    price->SetText(isPurse ? Utils::GetLocaleNumber(price_, {.compressToK = true})
                           : StorePurchase::Instance().PriceText(packageId_, prices));
  buyButton->SetColor(isPurse                           ? ButtonColor::Violet
                      : purchaseType == ItemTypes::Free ? ButtonColor::Blue
                                                        : ButtonColor::Green);
}

void BuyPopupCardnew::OnBuyClicked() {
  LobbyTap::Click();
  Telemetry::Count({"button", 1, "store", "", packageId_});
  if (price_ > 0) return BuyFromPurse();
  Utils::ShowSpinner(buyButton->entity().Parent()->Find("Buy"));
  StorePurchase::Instance().Buy(packageId_);
}

void BuyPopupCardnew::BuyFromPurse() {
  if (UserController::Instance().IsInsufficientCurrency(purchaseType_, static_cast<double>(price_)))
    return Run(ActionShowInsufficientFundsPopup::Create(purchaseType_, price_));
  const auto buy = [this] {
    Utils::ShowSpinner(buyButton->entity().Parent()->Find("Buy"));
    StoreController::Instance().onPurchaseConfirmed(packageId_);
  };
  Run(ActionShowGenericPopup::Create("CONFIRM_TOKEN", "CONFIRM_INVENTORY_PURCHASE",
                                     {.primary = {this, buy}, .primaryButtonText = "BUY", .twoButtons = true}));
}

void BuyPopupCardnew::OnPicture() { OnBuyClicked(); }

void BuyPopupCardnew::OnPurchaseEnd(bool isBought) {
  Utils::HideSpinner(buyButton->entity().Parent()->Find("Buy"));
  const bool isTaken = isBought && name->entity().IsActive();
  if (!isTaken) return;
  buyButton->entity().SetActive(false);
  owned->SetActive(true);
}
