#pragma once
// The panel of a seat where its player rolls the dice again, and arms a power-up for the next roll.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Selectable.h"

class PlayerComponent;
class PowerToggle;
namespace engine {
class Animator;
class Button;
class Image;
class Label;
}  // namespace engine

class PowerupLayer : public engine::Component {
 public:
  using Object = engine::Ref<engine::Entity>;

  // ---- By the seat

  void SetReRollButtonVisibility(bool isVisible);  // the main button works
  void SetReRollButtonEnableState(bool enabled);   // the whole layer is there
  void SetReRollButtonState(bool state);           // the short time for another roll begins or ends
  void EnableButtonShineAnimation();               // a power-up is recommended
  void DisableButtonShineAnimation();
  void ShowHideReRollPopUp(bool enable);  // where rolling again is switched off
  void PowerUpLayerReset();
  void ShowHelpBubble(bool shown);
  void ShowReRollTooltip(bool shown);
  bool IsReRollTooltipShown() const;

  // ---- By steps

  void SetCashLeft(std::int64_t price);  // of the next one
  void SetPowerLeft(int count);
  void ToggleReset();
  void Help();
  void ZoomPowerUpAnim();
  void SetMaxReRollCount(int count) { maxReRollCount_ = count; }

  // ---- By its controls

  void ToggleOverlay();  // from which power-ups are chosen
  void OnTogglePressed();
  void OnNotifbuttonClicked();
  void OnCloseReRollNotifPopUp();
  void OnDiceReRollClicked();

  // ---- Questions

  std::int64_t GetPowerUpPrice() const { return powerupPrice_; }
  int GetPowerUpLeft() const { return powerupCount_; }
  int GetMaxReRollCount() const { return maxReRollCount_; }
  bool IsReRollOn() const { return isReRollPowerUpOn_; }
  bool IsReRollInteractable() const;

  bool ReRollUIActive = false;  // another roll is possible now

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override { PowerUpLayerReset(); }

 private:
  void SetReRollState();
  void ShowMissing(const Object& bubble, const char* what);
  void AnimateOverlay();
  void OnPowerUpSelect(PowerToggle& toggle);
  void EnablePowerupHighlight();
  void ShowPowerupHelpBubble();
  engine::Ref<PowerToggle> Recommended() const;
  void Count(const std::string& kingdom, const char* phylum, const std::string& classs = "",
             const std::string& family = "", std::int64_t count = 1) const;

  engine::Ref<engine::Button> PowerupMainButton, Notifbutton;
  engine::Ref<engine::Image> powerUpButtonImage;
  engine::Sprite ReRollButtonActiveSprite, ReRollButtonInActiveSprite;
  engine::SpriteState enabledSpriteState, disabledSpriteState;
  engine::Ref<engine::Animator> ButtonShineAnimation;
  engine::Ref<engine::Label> CashLeft, PowerUpLeft;
  Object CashIcon, DisabledOverlay, ReRollIconEnabled, ReRollIconDisabled;
  Object ReRollActiveObject, ReRollInActiveObject, ReRollNotifbject;  // the faces of the switch, and what it stands in
  Object HelpBubbleLayer, reRollNudgeTooltip, OutofPowerups, AutoBotShowBubble;
  Object Arming, Overlay;  // the button with one die, and what it opens
  std::vector<engine::Ref<PowerToggle>> PowerUps;
  engine::Ref<PlayerComponent> parentPlayerComp;

  std::int64_t powerupPrice_ = 0;
  int powerupCount_ = 0, maxReRollCount_ = 0;
  bool isReRollPowerUpOn_ = false, buttonShineAnimationEnabled_ = false;
  float overLayInitialPos_ = 0;

  OPERATIONS(ToggleOverlay, OnTogglePressed, OnNotifbuttonClicked, OnCloseReRollNotifPopUp, OnDiceReRollClicked)
  FIELDS(PowerupMainButton, Notifbutton, powerUpButtonImage, ReRollButtonActiveSprite, ReRollButtonInActiveSprite,
         enabledSpriteState, disabledSpriteState, ButtonShineAnimation, CashLeft, PowerUpLeft, CashIcon,
         DisabledOverlay, ReRollIconEnabled, ReRollIconDisabled, ReRollActiveObject, ReRollInActiveObject,
         ReRollNotifbject, HelpBubbleLayer, reRollNudgeTooltip, OutofPowerups, AutoBotShowBubble, Arming, Overlay,
         PowerUps, parentPlayerComp)
};
