#include "chests/InventoryPopup.h"

#include "actions/ActionController.h"
#include "chests/InventoryAdsController.h"
#include "chests/InventoryCard.h"
#include "chests/InventoryController.h"
#include "config/AssetController.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Tween.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/LobbySteps.h"
#include "lobby/PopupHud.h"
#include "startup/UserController.h"
#include "store/StorePurchase.h"

COMPONENT(InventoryTab)
COMPONENT(InventoryPopup)

namespace {

constexpr float kLeaf = 0.25f;  // seconds from one tab to another

InventoryController& Inventory() { return InventoryController::Instance(); }

}  // namespace

// ---- Tabs

void InventoryTab::Select(bool isSelected) {
  constexpr engine::Color kInk = engine::Color::Bytes(0x2A, 0x25, 0x50), kPale = engine::Color::Bytes(0xE4, 0xDC, 0xF7);
  word_->SetTint(isSelected ? kInk : kPale);
  engine::Tweens::Kill(icon_);
  engine::ScaleTo(icon_, isSelected ? 1.25f : 0.9f, kLeaf).Ease(engine::Ease::OutBack);
}

void InventoryTab::Open() {
  const char* type = InventoryController::GetTypeString(type_);
  Telemetry::Count({"button", 1, "inventory_tab_switch", type});
  entity().GetInParents<InventoryPopup>()->ResetInfo(type_);
}

void InventoryPopup::ResetInfo(InventoryCardType type, bool forced) {
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON);
  if ((type == type_ && !forced) || std::ranges::find(tabs_, type, &InventoryTab::Type) == tabs_.end()) return;
  const char* left = InventoryController::GetTypeString(type_);
  if (Inventory().canShowRedDot(type_)) Telemetry::Count({"debug", 1, "popup_red_dot", "", left});
  Telemetry::Count({"debug", 1, "inventory_tab_switch", "", left});
  if (type != type_) Inventory().ResetRedDot(type_);
  SelectType(type);
  FillList();
  CheckRedDot();
}

void InventoryPopup::SelectType(InventoryCardType type) {
  const bool isFirst = type_ == InventoryCardType::NONE;
  type_ = type;
  for (const auto& tab : tabs_) {
    tab->Select(tab->Type() == type);
    if (tab->Type() != type) continue;
    engine::Layout::Settle(*tab->entity().Parent());
    engine::Tweens::Kill(mark_);
    mark_->SetSize({tab->entity().Size().x + 60, mark_->Size().y});
    engine::MoveLocalX(mark_, tab->entity().LocalPosition().x, isFirst ? 0 : kLeaf).Ease(engine::Ease::OutCubic);
  }
  for (const auto& list : {list_, boards_})
    if (list) list->entity().SetActive(&*list == &List());
}

void InventoryPopup::CheckRedDot() {
  for (const auto& tab : tabs_) tab->ShowDot(Inventory().canShowRedDot(tab->Type()));
}

// ---- Things

Quennet& InventoryPopup::List() const { return boards_ && type_ == InventoryCardType::BOARD ? *boards_ : *list_; }

void InventoryPopup::FillList() {
  curOrders_ = Inventory().GetOrders(type_);
  Quennet& list = List();
  const bool isAsLong = list.totalCount == static_cast<int>(curOrders_.size());
  list.totalCount = static_cast<int>(curOrders_.size());
  list.ResetFillAction();
  list.OnFill.Add(this, &InventoryPopup::OnFillItem);
  isAsLong ? list.RefreshCells() : list.RefillCells();
}

void InventoryPopup::OnFillItem(int index, const engine::Ref<engine::Entity>& cell) {
  cell->Get<InventoryCard>()->SetInfo(curOrders_.at(static_cast<std::size_t>(index)), type_);
}

void InventoryPopup::Refresh() {
  if (!Popup()->isActive || type_ == InventoryCardType::NONE) return;
  if (curOrders_.empty()) return FillList();
  List().RefreshCells();
  CheckRedDot();
  hud_->UpdateCurrencyValues(TheUser().Coins, TheUser().Cash);
}

// ---- Showing

void InventoryPopup::OnCreate() {
  PopupBase::OnCreate();
  Inventory().OnInventoryChanged.Add(this, &InventoryPopup::Refresh);
  InventoryAdsController::Instance().OnAdsChange.Add(this, &InventoryPopup::Refresh);
  StorePurchase::Instance().PaymentSucsessfull.Add(this, &InventoryPopup::Refresh);
}

void InventoryPopup::OnStart() {
  if (boards_) AssetController::Instance().CheckAndDownloadBoardAssets();
}

void InventoryPopup::OnPopupEnable() {
  Inventory().RearrangeOrders();
  ResetInfo(InventoryCardType::DICE, true);
  hud_->UpdateCurrencyValues(TheUser().Coins, TheUser().Cash);
}

void InventoryPopup::OnPopupDisable() {
  Inventory().ResetRedDot(type_);
  Run(ActionLobbyFooterPopupClosed::Create());
}
