#pragma once
// The event of some days in which keys are earned.

#include <optional>

#include "challenges/MiniEventRecords.h"
#include "challenges/TaskProgress.h"
#include "foundation/AbstractController.h"

class MiniEventController : public AbstractController<MiniEventController> {
 public:
  std::optional<MiniEventsData> Data;
  bool animateLobby = false;  // keys that he has earned are still to be shown there

  bool IsFeatureEligible() const;
  bool IsMiniEventRunning() const { return IsIn(MiniEventsState::Started); }
  bool IsMiniEventInPromo() const { return IsIn(MiniEventsState::Promotion); }
  bool IsMiniEventFinalRewardCollected() const { return IsIn(MiniEventsState::Ended) && Data->isChestCollected; }
  bool HasLobbyButton() const {
    return IsMiniEventRunning() || IsMiniEventInPromo() || IsMiniEventFinalRewardCollected();
  }

  void UpdateMilestoneProgressData(const MiniEventProgression& progress);  // his keys, as the server counts them
  void InitFailureViewMiniEvent(const std::string& message, bool firelog) const;

 private:
  bool IsIn(MiniEventsState state) const { return Data && Data->state == state; }
};
