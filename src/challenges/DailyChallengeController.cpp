#include "challenges/DailyChallengeController.h"

#include <algorithm>

#include "foundation/DaruCache.h"

template void AbstractController<DailyChallengeController>::Make();

int DailyChallengeController::RewardsAvailableToCollect() const {
  const auto isDue = [](const DailyChallengeData::Task& task) {
    return !task.isCompleted && task.taskProgress[0] >= task.taskProgress[1];
  };
  return static_cast<int>(std::ranges::count_if(Data.tasks, isDue)) + (Data.milestone.collect ? 1 : 0);
}

bool DailyChallengeController::ShownNewTaskNotifForToday() const {
  return Data.id != DaruCache::LastDailyChallengeId();
}
