#include "challenges/TaskProgressionController.h"

#include "challenges/DailyChallengeController.h"
#include "minievents/MiniEventController.h"
#include "pass/VorlPassController.h"

void TaskProgressionController::ProcessTaskProgress(const TaskProgress& taskProgress) {
  if (taskProgress.dailyChallenge)
    DailyChallengeController::Instance().OnTaskProgressionReceived(*taskProgress.dailyChallenge);
  if (taskProgress.miniEvents) MiniEventController::Instance().UpdateMilestoneProgressData(*taskProgress.miniEvents);
  if (taskProgress.vorlPass) VorlPassController::Instance().UpdateVorlPassMilestoneProgressData(*taskProgress.vorlPass);
}

// They tell how many keys he has, and nothing of a doubling, which goes on.
void TaskProgressionController::ProcessTaskProgressDelta(TaskProgress taskProgress) {
  taskProgress.vorlPass.reset();
  if (taskProgress.miniEvents) taskProgress.miniEvents->isBoosted.reset();
  ProcessTaskProgress(taskProgress);
}
