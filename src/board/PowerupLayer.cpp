#include "board/PowerupLayer.h"

#include "board/Parts.h"
#include "engine/Template.h"

COMPONENT(PowerupLayer)

void PowerupLayer::SetReRollButtonVisibility(bool isVisible) { isInteractable_ = isVisible; }
void PowerupLayer::SetReRollButtonEnableState(bool enabled) { entity().SetActive(enabled); }
void PowerupLayer::SetReRollButtonState(bool state) {
  if (state && !isReRollPowerUpOn_) return;
  ReRollUIActive = isInteractable_ = state;
}
void PowerupLayer::EnableButtonShineAnimation() {}
void PowerupLayer::DisableButtonShineAnimation() {}
void PowerupLayer::ShowHideReRollPopUp(bool enable) {}
void PowerupLayer::PowerUpLayerReset() {}
void PowerupLayer::SetCashLeft(std::int64_t price) { powerupPrice_ = price; }
void PowerupLayer::SetPowerLeft(int count) { powerupCount_ = count; }
void PowerupLayer::ToggleReset() {}
void PowerupLayer::Help() {}
void PowerupLayer::ZoomPowerUpAnim() {}
void PowerupLayer::ShowHelpBubble(bool shown) { Show(HelpBubbleLayer, shown); }
void PowerupLayer::ShowReRollTooltip(bool shown) { Show(reRollNudgeTooltip, shown); }
bool PowerupLayer::IsReRollTooltipShown() const { return reRollNudgeTooltip && reRollNudgeTooltip->IsActiveInScene(); }
