#include "popups/PopupHud.h"

#include "engine/Label.h"
#include "engine/Template.h"
#include "engine/Tween.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "player/UserController.h"
#include "popups/PopupPool.h"

using namespace engine;

COMPONENT(PopupHud)
COMPONENT(UnderHud)

void PopupHud::ShowAll(bool areShown) {
  if (!PopupPool::Instance()) return;
  const Entity& popups = PopupPool::Instance()->entity();
  for (const auto& hud : popups.AllInChildren<PopupHud>()) hud->entity().SetActive(areShown);
  ShowTitles(areShown);
}

void PopupHud::ShowTitles(bool areShown) {
  if (!PopupPool::Instance()) return;
  for (const auto& one : PopupPool::Instance()->entity().AllInChildren<UnderHud>()) one->entity().SetActive(areShown);
}

void PopupHud::UpdateHudCoinAndCash(std::int64_t grantCoins, std::int64_t grantCash) {
  const std::int64_t coins = TheUser().Coins, cash = TheUser().Cash;
  coin_ = coins - grantCoins;
  cash_ = cash - grantCash;
  for (const Ref<Label>& label : {hudCoins_, hudCash_}) Tweens::Kill(label->entity());  // the last roll may be running
  hudCoins_->SetText(Utils::GetLocaleNumber(coin_));
  hudCash_->SetText(Utils::GetLocaleNumber(cash_));
  UpdateCurrencyValues(coins, cash);
}

void PopupHud::UpdateCurrencyValues(std::int64_t coins, std::int64_t cash) {
  if (coins != coin_) Utils::ScrollingNumberAction(hudCoins_, std::exchange(coin_, coins), coins);
  if (cash != cash_) Utils::ScrollingNumberAction(hudCash_, std::exchange(cash_, cash), cash);
}

Ref<Entity> PopupHud::GetCoinObject() const { return Copy(hudCoinIcon_, hudCoinIcon_->Parent()); }
Ref<Entity> PopupHud::GetCashObject() const { return Copy(hudCashIcon_, hudCashIcon_->Parent()); }
Vec3 PopupHud::GetCoinPosition() const { return hudCoinIcon_->Position(); }
Vec3 PopupHud::GetCashPosition() const { return hudCashIcon_->Position(); }

void PopupHud::ResetEconomyLayer() { economyLayer_->SetParent(entity()); }
