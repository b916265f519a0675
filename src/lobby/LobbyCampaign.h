#pragma once
// The button of a campaign, in the place of the daily bonus.

#include "engine/Component.h"

class LobbyCampaign : public engine::Component {
 public:
  void CheckAndUpdateClevertapButton() {}
};
