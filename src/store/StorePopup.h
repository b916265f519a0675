#pragma once
// The store. Its cards are laid out anew for another player, and after a purchase that changes what they offer.

#include "lobby/PopupBase.h"
#include "store/StoreCard.h"

namespace engine {
class ScrollView;
}
class PopupHud;

class BuyPopupnew : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;

  void ScrollToCoins() { ScrollTo(coins); }
  void ScrollToCash() { ScrollTo(cash); }
  void ScrollToItems() { ScrollTo(items); }

 private:
  void ShowPacks(const engine::Ref<engine::Entity>& section, const std::vector<PackInfo>& packs);
  void ShowItems();
  BuyPopupCardnew& AddCard(const engine::Ref<engine::Entity>& section);
  void Refresh();
  void OnMoneyPurchase(bool isBought, const std::string& transaction, const std::string& productId);
  void OnPurchaseEnd(const std::string& packageId, bool isBought);
  void ScrollTo(const engine::Ref<engine::Entity>& section);

  engine::Ref<PopupHud> hud;
  engine::Ref<engine::ScrollView> view;
  engine::Ref<engine::Entity> column, coins, cash, items;

  FIELDS(hud, view, column, coins, cash, items)
};
