#pragma once
// How far the tasks of a player have come, told beside the result of many requests. What is missing stays as it was.

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/Fields.h"

struct DailyChallengeProgression {
  int bucketId = 0, taskId = 0;                // the task's place, from 0 on, and the task that should stand there
  std::optional<std::array<int, 2>> progress;  // done, of
  bool isCompleted = false;                    // and its reward collected

  FIELDS(bucketId, taskId, progress, isCompleted)
};

struct MiniEventProgression {
  int milestone = -1;                               // the points; negative for no news
  std::optional<bool> isBoosted;                    // many answers tell points only
  std::optional<std::int64_t> boostStartTimestamp;  // ms from now until the booster ends

  FIELDS(milestone, isBoosted, boostStartTimestamp)
};

struct VorlPassProgression {
  int milestone = -1;  // the points; negative for no news

  FIELDS(milestone)
};

struct TaskProgress {
  std::optional<std::vector<DailyChallengeProgression>> dailyChallenge;
  std::optional<MiniEventProgression> miniEvents;
  std::optional<VorlPassProgression> vorlPass;

  FIELDS(dailyChallenge, miniEvents, vorlPass)
};

// A reply that tells nothing else.
struct OnlyTaskProgress {
  TaskProgress taskProgress;

  FIELDS(taskProgress)
};
