#include "challenges/MiniEventController.h"

#include "foundation/Questions.h"
#include "player/UserController.h"

bool MiniEventController::IsFeatureEligible() const {
  return Ask().variant("pawnmere_mini_events") >= 1 && TheUser().Level() >= TheUser().miniEventsMinLevel;
}

void MiniEventController::UpdateMilestoneProgressData(const MiniEventProgression& progress) {
  if (!IsFeatureEligible() || !Data) return;
  if (!IsMiniEventRunning()) return InitFailureViewMiniEvent("miniEvents data state not started", true);
  animateLobby |= progress.milestone > Data->MilestoneProgression;
  Data->MilestoneProgression = progress.milestone;
}

void MiniEventController::InitFailureViewMiniEvent(const std::string& message, bool firelog) const {
  if (firelog) QJLogger::LogException(message);
}
