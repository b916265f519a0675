#include "store/StorePopup.h"

#include "actions/AbstractAction.h"
#include "config/ConfigurationController.h"
#include "engine/Layout.h"
#include "engine/ScrollView.h"
#include "engine/Template.h"
#include "engine/Tween.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/PopupHud.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"
#include "store/PackRanks.h"
#include "store/StoreController.h"
#include "store/StorePurchase.h"

COMPONENT(BuyPopupnew)

namespace {

constexpr float kJump = 0.5f, kComing = 0.25f, kBetweenCards = 0.04f;  // s
constexpr int kComingCards = 8;

const PackConfig* FindPack(const std::string& id) {
  const std::vector<PackConfig>& all = ConfigurationController::Instance().StoreConfiguration().PacksConfig;
  const auto found = std::ranges::find(all, id, &PackConfig::pkg_id);
  return found == all.end() ? nullptr : &*found;
}

double PriceInHisCurrency(const std::string& packId) {
  const PackConfig* pack = FindPack(packId);
  const std::size_t place = TheUser().GetLocaleCurrencySymbol() == "$" ? 1 : 0;
  return pack && place < pack->price.size() ? pack->price[place] : 0;
}

void Clear(const engine::Ref<engine::Entity>& section) {
  for (const auto& card : section->Find("Cards")->Children()) engine::Destroy(card);
  section->SetActive(false);
}

}  // namespace

// ---- Showing

void BuyPopupnew::OnPopupEnable() {
  SoundManager::Instance().PlaySound(SOUNDS::STORE_VISIT, SOUNDPOOL::COMMON);
  OnPopupDisable();  // it may be told twice
  StorePurchase::Instance().PaymentSucsessfull.Add(this, &BuyPopupnew::OnMoneyPurchase);
  StoreController::Instance().OnPurchaseEnd.Add(this, &BuyPopupnew::OnPurchaseEnd);
  Refresh();
  view->SetVerticalNormalizedPosition(1);
  Telemetry::Count({"popup", 1, "store"});
}

void BuyPopupnew::OnPopupDisable() {
  StorePurchase::Instance().PaymentSucsessfull.Remove(this, &BuyPopupnew::OnMoneyPurchase);
  StoreController::Instance().OnPurchaseEnd.Remove(this, &BuyPopupnew::OnPurchaseEnd);
}

void BuyPopupnew::Refresh() {
  const StorePricingModel packs = TheUser().packInfo.value_or(StorePricingModel{});
  ShowPacks(coins, packs.CoinsPackInfos);
  ShowPacks(cash, packs.GemsPackInfos);
  ShowItems();
  hud->UpdateCurrencyValues(TheUser().Coins, TheUser().Cash);
}

// ---- Sections. One without cards is not there.

BuyPopupCardnew& BuyPopupnew::AddCard(const engine::Ref<engine::Entity>& section) {
  const engine::Ref<engine::Entity> cards = section->Find("Cards");
  const int before = cards->ChildCount();
  const engine::Ref<engine::Entity> card = engine::Template::Find("store/Card").Make(cards);
  if (section == coins && before < kComingCards) {
    engine::Fade(card, 0, 0);
    engine::Fade(card, 1, kComing).Delay(kBetweenCards * static_cast<float>(before));
  }
  section->SetActive(true);
  return *card->Get<BuyPopupCardnew>();
}

void BuyPopupnew::ShowPacks(const engine::Ref<engine::Entity>& section, const std::vector<PackInfo>& packs) {
  Clear(section);
  const std::vector<PackRank> ranks = RankPacks(packs, PriceInHisCurrency);
  for (std::size_t i = 0; i < packs.size(); ++i)
    if (const PackConfig* pack = FindPack(packs[i].PackId)) AddCard(section).ShowPack(packs[i], *pack, ranks[i]);
}

void BuyPopupnew::ShowItems() {
  Clear(items);
  if (SceneController::Instance().IsInGame()) return;
  StoreController& store = StoreController::Instance();
  for (const std::string& id : TheUser().storeItems) {
    const auto found = store.NewStoreConfigs.find(id);
    if (found == store.NewStoreConfigs.end()) {
      Telemetry::Count({"debug", 1, "buy_popup_new", "show_items", "absent", id});
    } else if (const NewStoreConfig& config = found->second;
               config.type == ItemTypes::Item && store.CheckToShowItems(config.grantItems)) {
      AddCard(items).ShowItem(config);
    }
  }
}

// ---- After a purchase

void BuyPopupnew::OnMoneyPurchase(bool isBought, const std::string&, const std::string& productId) {
  if (isBought) Refresh();  // the bonus of a first purchase is gone
  OnPurchaseEnd(productId, isBought);
}

void BuyPopupnew::OnPurchaseEnd(const std::string& packageId, bool isBought) {
  for (const auto& card : column->AllInChildren<BuyPopupCardnew>())
    if (card->PackageId() == packageId) card->OnPurchaseEnd(isBought);
  hud->UpdateCurrencyValues(TheUser().Coins, TheUser().Cash);
}

// ---- Jumping to a section; a finger ends it.

void BuyPopupnew::ScrollTo(const engine::Ref<engine::Entity>& section) {
  engine::Layout::Settle(*column);
  const float room = column->WorldRect().height - view->entity().WorldRect().height;
  if (room <= 0) return;
  const float down = column->WorldRect().Max().y - section->WorldRect().Max().y;
  const float target = 1 - std::clamp(down / room, 0.0f, 1.0f);
  const float from = view->VerticalNormalizedPosition();
  engine::Tweens::KillOwner(this);
  engine::Value(this, 0, 1, kJump, [this, from, target](double part) {
    if (view->IsDragging()) return engine::Tweens::KillOwner(this);
    view->SetVerticalNormalizedPosition(from + (target - from) * static_cast<float>(part));
  });
}
