#pragma once
// What the server answers while a player scratches.

#include <optional>

#include "challenges/TaskProgress.h"
#include "minigames/ScratchCardRecords.h"

struct RuvurarAredeUnlockedRewardsDto {
  std::optional<int> currentLevel, cashToRetrieveLostItems;  // from now on
  std::vector<int> ruvurarAredeJackpotLevels;
  std::optional<RuvurarAredeUserRewardDto> grantedReward;  // on the card
  bool isAnyRewardGranted = false;
  std::vector<RuvurarAredeUserRewardDto> allAvailableRewards;  // on the others

  void Deserialize(const engine::Json& data);
};

struct RuvurarAredeBombCardRemovedResponseDto {
  bool isBombCardRemoved = false;

  void Deserialize(const engine::Json& data);
};

struct RuvurarAredeRewardsCollectionDto {
  bool rewardsCollected = false;
  std::int64_t nextPlayableTimeStamp = 0;  // ms since 1970
  int currentLevel = 1;
  TaskProgress taskProgressionDelta;  // of the run

  void Deserialize(const engine::Json& data);
};
