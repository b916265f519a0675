#pragma once
// The button of the season pass in the lobby, with the way to the next tier.

#include <cstdint>

#include "engine/Component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

class VorlPassLobbyButton : public engine::Component {
 public:
  void Refresh();  // runs, is locked or is to come; without a season there is no button
  void SetMilestoneProgress(int progress, int target, int nextMilestone);
  void onEventButtonClicked();

 private:
  engine::Ref<engine::Entity> ActiveState, DisabledState;
  engine::Ref<engine::Slider> ProgressBar;
  engine::Ref<engine::Label> CurrentProgressText, NextMilestoneText;

  FIELDS(ActiveState, DisabledState, ProgressBar, CurrentProgressText, NextMilestoneText)
  OPERATIONS(onEventButtonClicked)
};
