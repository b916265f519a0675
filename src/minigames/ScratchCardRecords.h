#pragma once
// Scratch cards: a player climbs from level to level, and what he has won is at stake until he collects it.

#include <cstdint>
#include <vector>

#include "engine/Json.h"

struct RuvurarAredeUserRewardDto {
  enum RewardTypes { CASH, COIN, XP, BOMB, VorlPassTickets };

  RewardTypes rewardType = CASH;
  int rewardAmount = 0;

  void Deserialize(const engine::Json& data);
};

struct RuvurarAredeUserDataDto {
  int currentLevel = 0, maxLevel = 0;
  std::int64_t nextPlayableTimeStamp = 0;  // ms since 1970: the next free run
  std::vector<int> ruvurarAredeJackpotLevels;
  int cashToRetrieveLostItems = 0;  // after a bomb
  std::vector<RuvurarAredeUserRewardDto> allRewardsTillNow;
  int minLevelRequiredToUnlock = 0;  // of the player
  int ruvurarAredeTimeBuffer = 0;    // hours between free runs
  bool isAPaidUser = false;          // this run was bought

  void Deserialize(const engine::Json& data);
};
