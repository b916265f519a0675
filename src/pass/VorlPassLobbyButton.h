#pragma once
// The button of the season pass in the lobby, with the way to the next tier.

#include <cstdint>

#include "engine/Component.h"

namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

class VorlPassLobbyButton : public engine::Component {
 public:
  void Refresh();  // runs, is locked or is to come; without a season there is no button
  void SetMilestoneProgress(int progress, int target, int nextMilestone);
  void onEventButtonClicked();

 private:
  void OnDisabledButtonClicked();

  engine::Ref<engine::Entity> ActiveState, DisabledState, ClaimButton, ShineAnimation, ToolTip;
  engine::Ref<engine::Label> ToolTipText;
  engine::Ref<engine::Image> ProgressBarImage, Tier;
  engine::Ref<engine::Slider> ProgressBar;
  engine::Ref<engine::Label> CurrentProgressText, NextMilestoneText;

  FIELDS(ActiveState, DisabledState, ClaimButton, ShineAnimation, ToolTip, ToolTipText, ProgressBarImage, Tier,
         ProgressBar, CurrentProgressText, NextMilestoneText)
  OPERATIONS(onEventButtonClicked, OnDisabledButtonClicked)
};
