#pragma once
// The player's coins and cash above a popup, so that a reward is seen to arrive.

#include <cstdint>

#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {
class Label;
}

class PopupHud : public engine::Component {
 public:
  // Those of all popups make room while the lobby's counters are lent to the place above them.
  static void ShowAll(bool areShown);
  static void ShowTitles(bool areShown);  // UnderHud alone, while only the level's bar comes

  // Rolls up to the balance, from what it was before the grant.
  void UpdateHudCoinAndCash(std::int64_t grantCoins, std::int64_t grantCash);
  void UpdateCurrencyValues(std::int64_t coins, std::int64_t cash);

  // New icons to fly, and where they fly to, in the world
  engine::Ref<engine::Entity> GetCoinObject() const;
  engine::Ref<engine::Entity> GetCashObject() const;
  engine::Vec3 GetCoinPosition() const;
  engine::Vec3 GetCashPosition() const;

  // A reward may take the counters along for a while; this takes them back.
  const engine::Ref<engine::Entity>& GetEconomyLayer() const { return economyLayer_; }
  void ResetEconomyLayer();

 protected:
  void OnEnable() override { UpdateHudCoinAndCash(0, 0); }  // only what changes from then on rolls

 private:
  engine::Ref<engine::Entity> economyLayer_, hudCoinIcon_, hudCashIcon_;
  engine::Ref<engine::Label> hudCoins_, hudCash_;
  std::int64_t coin_ = 0, cash_ = 0;  // as shown

  FIELDS(economyLayer_, hudCoinIcon_, hudCashIcon_, hudCoins_, hudCash_)
};

// On what stands where the lobby's counters come, as a title does: it makes room for them, too.
class UnderHud : public engine::Component {};
