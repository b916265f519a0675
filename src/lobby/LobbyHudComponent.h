#pragma once
// The bar above the lobby: who the player is, his level, and his coins and cash. Rewards fly to it, and popups borrow
// parts of it to show them above themselves. What is still lent when the lobby goes, goes with it.

#include <cstdint>
#include <vector>

#include "engine/Entity.h"
#include "engine/Tween.h"

namespace engine {
class Canvas;
class Label;
class Slider;
}  // namespace engine
class FeatureNotifComponent;
class NameInGold;
class ProfilePicComponent;

class LobbyHudComponent : public engine::Component {
 public:
  // ---- What it shows

  // Rolls from what it shows. A negative amount leaves that counter as it is, a negative duration chooses one.
  void UpdateCurrencyValues(std::int64_t coins, std::int64_t cash, float duration);
  void UpdatePlayerProfile();  // name, picture, frame and badge
  void UpdateProfileFrame();
  void UpdateProfileBadge();  // with the achievements that can be claimed
  void UpdateXpLevel();
  void OnGoldNameFlyStarted() { ShowName(false); }
  void OnGoldNameFlyCompleted();

  // ---- Its buttons
  void OnCoinsPressed();
  void OnCashPressed();
  void ShowSettings();

  // ---- For rewards that fly here, in the world
  engine::Vec3 GetCoinsPosition() const { return Coins->Position(); }
  engine::Vec3 GetCashPosition() const { return Gems->Position(); }
  engine::Vec3 GetXPPosition() const;
  engine::Vec3 GetNamePosition() const;
  float GetHudHeight() const { return entity().Size().y; }
  const engine::Ref<engine::Canvas>& GetHudCanvas() const { return selfCanvas_; }

  // ---- On loan. Each part comes back to where it was when the lobby came: at once, or after a delay in seconds, when
  // it has moved to a place in the world.
  const engine::Ref<engine::Entity>& GetEconomyLayer() const { return EconomyLayer; }  // both counters
  // A popup has them until it gives them back: whatever else takes them meanwhile brings them home to the anchor of the
  // last one that has them.
  void LendEconomyLayer(const engine::Ref<engine::Entity>& anchor);
  void ReturnEconomyLayer(const engine::Ref<engine::Entity>& anchor);
  void SetEconomyLayer();
  void AnimateEconomyLayerBack(engine::Vec3 position, float time, int delay = 4);
  void ForceAnimateEconomyLayerBack();  // the counters, or the bar

  const engine::Ref<engine::Entity>& GetLevelLayer() const { return LevelLayer; }
  void SetLevelLayer();
  void AnimateLevelLayerBack(engine::Vec3 position, float time);

  void PrepareHudAnimation();  // the whole bar is taken
  void SetHudLayer();
  void AnimateHudBack(engine::Vec3 position, float time, int delay = 4);

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  using Part = engine::Ref<engine::Entity>;
  using PutBack = void (LobbyHudComponent::*)();

  void ShowName(bool isGold);
  void Return(const Part& part, engine::Vec3 position, float time, int delay, PutBack putBack);
  void BringHome();     // what is on its way
  void StopOnTheWay();  // and leave it there

  engine::Ref<engine::Label> CoinsValue, CashValue, PlayerName, LevelText;
  engine::Ref<NameInGold> goldName_;
  engine::Ref<engine::Slider> LevelSlider;
  engine::Ref<ProfilePicComponent> profileComponent;
  engine::Ref<FeatureNotifComponent> ProfileNotifComponent;
  Part EconomyLayer, Coins, Gems, LevelLayer, ProfileShimmer, Settings;
  std::int64_t coin_ = 0, cash_ = 0;  // as shown

  engine::Ref<engine::Canvas> selfCanvas_;
  Part initParent_;
  std::vector<Part> borrowers_;                            // of the counters
  engine::RectPlace myInitPos_, defaultRect_, levelRect_;  // of the bar, the counters and the level
  engine::Ref<engine::Tween> hudAnimation_;                // of the bar or the counters
  PutBack bringHome_ = nullptr;

  FIELDS(CoinsValue, CashValue, PlayerName, goldName_, LevelText, LevelSlider, profileComponent, ProfileNotifComponent,
         EconomyLayer, Coins, Gems, LevelLayer, ProfileShimmer, Settings)
  OPERATIONS(OnCoinsPressed, OnCashPressed, ShowSettings)
};
