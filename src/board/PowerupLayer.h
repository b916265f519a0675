#pragma once
// The panel of a seat where its player rolls the dice again, and chooses power-ups.

#include <cstdint>

#include "engine/Component.h"

class PowerupLayer : public engine::Component {
 public:
  // By the seat
  void SetReRollButtonVisibility(bool isVisible);  // the main button works
  void SetReRollButtonEnableState(bool enabled);   // the whole layer is there
  void SetReRollButtonState(bool state);           // the short time for another roll begins or ends
  void EnableButtonShineAnimation();
  void DisableButtonShineAnimation();
  void ShowHideReRollPopUp(bool enable);
  void PowerUpLayerReset();
  void ShowHelpBubble(bool shown);
  void ShowReRollTooltip(bool shown);
  bool IsReRollTooltipShown() const;

  // By steps
  void SetCashLeft(std::int64_t price);  // of the next one
  void SetPowerLeft(int count);
  void ToggleReset();
  void Help();
  void ZoomPowerUpAnim();
  void SetMaxReRollCount(int count) { maxReRollCount_ = count; }

  // Questions
  std::int64_t GetPowerUpPrice() const { return powerupPrice_; }
  int GetPowerUpLeft() const { return powerupCount_; }
  int GetMaxReRollCount() const { return maxReRollCount_; }
  bool IsReRollOn() const { return isReRollPowerUpOn_; }
  bool IsReRollInteractable() const { return isInteractable_; }

  bool ReRollUIActive = false;  // another roll is possible now

 private:
  std::int64_t powerupPrice_ = 0;
  int powerupCount_ = 0, maxReRollCount_ = 0;
  bool isReRollPowerUpOn_ = false, isInteractable_ = false;

  engine::Ref<engine::Entity> HelpBubbleLayer, reRollNudgeTooltip;

  FIELDS(HelpBubbleLayer, reRollNudgeTooltip)
};
