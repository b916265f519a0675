#pragma once
// What a card of the store or a reward holds, seen before it is bought or put into use. Whoever shows it fills it, and
// then says what its button does:
//
//   PopupController::Instance().ShowPopup<StoreAssetPreview>(
//       POPUPS.STORE_ASSET_PREVIEW_POPUP, [this](StoreAssetPreview& preview) {
//         preview.SetAssetPreviewPopup("17", InventoryCardType::DICE, packageId_);
//         preview.SetBuyButton(purchaseType_, prices_, {this, &BuyPopupCardnew::OnBuyClicked});
//       });

#include "popups/PopupBase.h"
#include "store/AssetPreviewInfo.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class ColorButton;
enum class ButtonColor;
class ItemStage;
class NameInGold;

class StoreAssetPreview : public PopupBase, public IPopupDisable {
 public:
  void SetAssetPreviewPopup(const std::string& assetId, InventoryCardType itemTypes, const std::string& packageId);
  void SetAssetPreviewPopupFromInfo(const AssetPreviewInfo& info);

  // One of the buttons. A purchase begins after the preview has closed; its prices are in rupees and dollars, or one in
  // coins or cash. Without a type it activates the season pass.
  void SetBuyButton(const std::string& purchaseType, const std::vector<double>& prices,
                    const engine::Callback<>& onBuyAction);
  void BuyButtonVisibility(bool visibility);
  void SetEquipButton();
  void SetCloseButton();

  void OnPopupDisable() override;

 private:
  void SetButton(const std::string& text, ButtonColor color, void (StoreAssetPreview::*act)());
  void OnButton();
  void Buy();
  void Equip();
  void Count(const char* counter, const char* what, const std::string& packageId) const;

  std::string assetId_, packageId_;
  InventoryCardType assetType_ = InventoryCardType::NONE;
  engine::Callback<> onBuy_;
  void (StoreAssetPreview::*act_)() = &StoreAssetPreview::HidePopup;

  engine::Ref<ItemStage> item;
  engine::Ref<engine::Entity> other;  // all that isn't an item: a picture with an amount, or a name
  engine::Ref<engine::Image> picture;
  engine::Ref<engine::Label> title, description, amount;
  engine::Ref<NameInGold> nameInGold;
  engine::Ref<ColorButton> button;

  OPERATIONS(OnButton)
  FIELDS(item, other, picture, title, description, amount, nameInGold, button)
};
