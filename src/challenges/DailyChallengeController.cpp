#include "challenges/DailyChallengeController.h"

#include "config/ExperimentController.h"
#include "foundation/DaruCache.h"
#include "player/UserController.h"

// ---- What there is

namespace {

int Variant() {
  return ExperimentController::Instance().GetVariantForExperiment(
      ExperimentController::ExperimentNames::DARU_DAILY_CHALLENGES);
}

}  // namespace

bool DailyChallengeController::IsFeatureEligible() const { return Variant() >= 2 && TheUser().Level() >= unlockLevel; }

// ---- What the server tells

void DailyChallengeController::OnDailyChallengeResponse(DailyChallengeData data) { data_ = std::move(data); }

void DailyChallengeController::OnTaskProgressionReceived(const std::vector<DailyChallengeProgression>& progression) {
  if (!IsFeatureEligible()) return;
  for (const DailyChallengeProgression& progress : progression) UpdateTaskProgress(progress);
}

void DailyChallengeController::UpdateTaskProgress(const DailyChallengeProgression& progress) {
  const auto bucket = static_cast<std::size_t>(progress.bucketId);
  if (!progress.progress || bucket >= data_.tasks.size() || data_.tasks[bucket].taskID != progress.taskId) return;
  data_.tasks[bucket].taskProgress = *progress.progress;
  data_.tasks[bucket].isCompleted = progress.isCompleted;
}

// ---- For the lobby's button

template void AbstractController<DailyChallengeController>::Make();

int DailyChallengeController::RewardsAvailableToCollect() const {
  const auto isDue = [](const DailyChallengeData::Task& task) {
    return !task.isCompleted && task.taskProgress[0] >= task.taskProgress[1];
  };
  return static_cast<int>(std::ranges::count_if(data_.tasks, isDue)) + (data_.milestone.collect ? 1 : 0);
}

bool DailyChallengeController::ShownNewTaskNotifForToday() const {
  return data_.id != DaruCache::LastDailyChallengeId();
}
