#include "challenges/TaskProgressionController.h"

#include "challenges/DailyChallengeController.h"
#include "challenges/MiniEventController.h"
#include "pass/VorlPassController.h"

namespace {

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
  if (taskProgress.miniEvents) MiniEventController::Instance().UpdateMilestoneProgressData(*taskProgress.miniEvents);
  if (taskProgress.vorlPass) UpdateSeasonPass(*taskProgress.vorlPass);
}

void TaskProgressionController::ProcessTaskProgressDelta(TaskProgress taskProgress) {
  taskProgress.vorlPass.reset();
  ProcessTaskProgress(taskProgress);
}
