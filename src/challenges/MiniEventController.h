#pragma once
// The event of some days in which keys are earned. The server counts them; here is the last copy that it has told.

#include <optional>
#include <string>

#include "challenges/MiniEventRecords.h"
#include "foundation/AbstractController.h"

struct MiniEventProgression;

class MiniEventController : public AbstractController<MiniEventController> {
 public:
  // ---- The event of now. Answers replace it, so nobody keeps what this hands out.
  const ::MiniEventsData* MiniEventsData() const { return data_ ? &*data_ : nullptr; }  // null for none
  void SetMiniEventData(std::optional<::MiniEventsData> data);
  // His keys and the doubling, as the server tells them beside other answers; a negative count is no news.
  void UpdateMilestoneProgressData(const MiniEventProgression& progress);

  bool IsFeatureEligible() const;
  bool IsMiniEventRunning() const { return IsIn(MiniEventsState::Started); }
  bool IsMiniEventInPromo() const { return IsIn(MiniEventsState::Promotion); }
  bool IsMiniEventFinalRewardCollected() const { return IsIn(MiniEventsState::Ended) && data_->isChestCollected; }
  bool HasLobbyButton() const {
    return IsMiniEventRunning() || IsMiniEventInPromo() || IsMiniEventFinalRewardCollected();
  }

  bool animateLobby = false;  // keys that he has earned are still to be shown there

  void InitFailureView(const std::string& message, bool firelog);  // the event can't be shown as it is

 private:
  bool IsIn(MiniEventsState state) const { return data_ && data_->state == state; }

  std::optional<::MiniEventsData> data_;
};
