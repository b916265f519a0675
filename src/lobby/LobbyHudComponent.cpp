#include "lobby/LobbyHudComponent.h"

#include "actions/AbstractAction.h"
#include "engine/Label.h"
#include "engine/Slider.h"
#include "engine/Template.h"
#include "foundation/Feedback.h"
#include "foundation/Texts.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbySteps.h"
#include "lobby/ProfilePicComponent.h"
#include "startup/UserController.h"

COMPONENT(LobbyHudComponent)

void LobbyHudComponent::OnCreate() { defaultRect_ = EconomyLayer->Place(); }

// Also when a popup still has them.
void LobbyHudComponent::OnDestroy() {
  if (EconomyLayer) engine::Destroy(EconomyLayer);
}

void LobbyHudComponent::SetEconomyLayer() {
  EconomyLayer->SetParent(entity(), false);
  EconomyLayer->SetPlace(defaultRect_);
  EconomyLayer->SetLocalScale(1);
}

void LobbyHudComponent::OnStart() {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  coin_ = user->Coins;
  cash_ = user->Cash;
  UpdateCurrencyValues(coin_, cash_, -1);
  UpdatePlayerProfile();
  UpdateXpLevel();
}

void LobbyHudComponent::UpdateCurrencyValues(std::int64_t coins, std::int64_t cash, float duration) {
  const auto roll = [duration](const engine::Ref<engine::Label>& label, std::int64_t& shown, std::int64_t to) {
    if (to >= 0) Utils::ScrollingNumberAction(label, std::exchange(shown, to), to, duration);
  };
  roll(CoinsValue, coin_, coins);
  roll(CashValue, cash_, cash);
}

void LobbyHudComponent::UpdatePlayerProfile() {
  constexpr int kLongestName = 13;
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  PlayerName->SetText(Utils::TruncateString(user->Name, kLongestName, "..."));
  profileComponent->SetProfilePicture(user->snuid, user->sn_avatar_id);
}

void LobbyHudComponent::UpdateXpLevel() {
  const UserModel* user = UserController::GetCurrentUser();
  if (!user) return;
  LevelText->SetText(fmt::format("{}", user->Level()));
  LevelSlider->SetValue(user->GetLevelProgressPercent() / 100);
}

namespace {

template <class F>
ActionPtr AtHud(const char* name, F function) {
  return AtOnce(name, [=](LobbyComponentHolder& lobby) {
    if (const auto& hud = lobby.GetLobbyHudComponent()) function(*hud);
  });
}

}  // namespace

ActionPtr ActionUpdateLobbyHud::Create(float duration) {
  return AtHud("ActionUpdateLobbyHud", [duration](LobbyHudComponent& hud) {
    hud.UpdateXpLevel();
    hud.UpdatePlayerProfile();
    if (const UserModel* user = UserController::GetCurrentUser())
      hud.UpdateCurrencyValues(user->Coins, user->Cash, duration);
  });
}

ActionPtr ActionUpdateLobbyHudCashCoin::Create(std::int64_t coins, std::int64_t cash, float duration) {
  return AtHud("ActionUpdateLobbyHudCashCoin",
               [=](LobbyHudComponent& hud) { hud.UpdateCurrencyValues(coins, cash, duration); });
}
