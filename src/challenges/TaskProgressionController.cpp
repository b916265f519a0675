#include "challenges/TaskProgressionController.h"

#include "challenges/DailyChallengeController.h"
#include "challenges/MiniEventController.h"
#include "foundation/Clock.h"
#include "pass/VorlPassController.h"

namespace {

void UpdateMiniEvent(const MiniEventProgression& progress) {
  MiniEventController& event = MiniEventController::Instance();
  if (progress.milestone < 0 || !event.IsFeatureEligible()) return;
  if (!event.Data)
    return event.InitFailureViewMiniEvent("ProcessTaskProgress:: miniEvents data in controller is null", true);
  event.UpdateMilestoneProgressData(progress);
  event.Data->boostData.isBoosted = progress.isBoosted;
  event.Data->boostData.boostEndTime = Utils::MillisecondsFromNow(progress.boostStartTimestamp);
}

void UpdateSeasonPass(const VorlPassProgression& progress) {
  VorlPassController& pass = VorlPassController::Instance();
  if (progress.milestone < 0 || !pass.IsFeatureEligible() || !pass.Data()) return;
  const int points = pass.Data()->MilestoneProgress;
  const bool isComplete = pass.totalProgressPoints > 0 && points >= pass.totalProgressPoints;
  if (points < progress.milestone && !isComplete) pass.UpdateVorlPassMilestoneProgressData(progress);
}

}  // namespace

void TaskProgressionController::ProcessTaskProgress(const TaskProgress& taskProgress) {
  if (taskProgress.dailyChallenge)
    DailyChallengeController::Instance().OnTaskProgressionReceived(*taskProgress.dailyChallenge);
  if (taskProgress.miniEvents) UpdateMiniEvent(*taskProgress.miniEvents);
  if (taskProgress.vorlPass) UpdateSeasonPass(*taskProgress.vorlPass);
}

void TaskProgressionController::ProcessTaskProgressDelta(TaskProgress taskProgress) {
  taskProgress.vorlPass.reset();
  ProcessTaskProgress(taskProgress);
}
