#pragma once
// The bar above the lobby: who the player is, his level, and his coins and cash.

#include <cstdint>

#include "engine/Entity.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine
class ProfilePicComponent;

class LobbyHudComponent : public engine::Component {
 public:
  // Rolls from what it shows. A negative amount leaves that counter as it is, a negative duration chooses one.
  void UpdateCurrencyValues(std::int64_t coins, std::int64_t cash, float duration);
  void UpdatePlayerProfile();  // name and picture
  void UpdateXpLevel();

  // Coins and cash, which popups lend to show them above themselves; this takes them back.
  const engine::Ref<engine::Entity>& GetEconomyLayer() const { return EconomyLayer; }
  void SetEconomyLayer();

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Ref<engine::Label> CoinsValue, CashValue, PlayerName, LevelText;
  engine::Ref<engine::Slider> LevelSlider;
  engine::Ref<ProfilePicComponent> profileComponent;
  engine::Ref<engine::Entity> EconomyLayer;
  engine::RectPlace defaultRect_;     // of that layer
  std::int64_t coin_ = 0, cash_ = 0;  // as shown

  FIELDS(CoinsValue, CashValue, PlayerName, LevelText, LevelSlider, profileComponent, EconomyLayer)
};
