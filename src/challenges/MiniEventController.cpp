#include "challenges/MiniEventController.h"

#include "challenges/TaskProgress.h"
#include "foundation/Clock.h"
#include "foundation/Questions.h"
#include "player/UserController.h"

bool MiniEventController::IsFeatureEligible() const {
  return Ask().variant("pawnmere_mini_events") >= 1 && UserController::GetCurrentUser() &&
         TheUser().Level() >= TheUser().miniEventsMinLevel;
}

void MiniEventController::SetMiniEventData(std::optional<::MiniEventsData> data) {
  if (data_ && data_->MilestoneProgression > 0 && data && data->MilestoneProgression == 0)
    QJLogger::LogException("FATAL: MiniEvent data mismatch!");
  data_ = std::move(data);
  if (!data_) InitFailureView("Set Mini Event Failed", true);
}

void MiniEventController::UpdateMilestoneProgressData(const MiniEventProgression& progress) {
  if (progress.milestone < 0 || !IsFeatureEligible()) return;
  if (!data_) return InitFailureView("ProcessTaskProgress:: miniEvents data in controller is null", true);
  if (!IsMiniEventRunning()) return InitFailureView("miniEvents data state not started", true);
  animateLobby |= progress.milestone > data_->MilestoneProgression;
  data_->MilestoneProgression = progress.milestone;
  data_->boostData.isBoosted = progress.isBoosted;
  data_->boostData.boostEndTime = Utils::MillisecondsFromNow(progress.boostStartTimestamp);
}

void MiniEventController::InitFailureView(const std::string& message, bool firelog) {
  if (firelog) QJLogger::LogException("MiniEvents: Failure View Initialized: " + message);
}
