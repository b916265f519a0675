#pragma once
// Three hats with a reward under each: one turn is free, another one can be bought.

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "challenges/TaskProgress.h"
#include "engine/Json.h"

enum class HatTrickRewardTypes { CASH, COIN, XP, VorlPassTickets };

struct HatTrickReward {
  HatTrickRewardTypes type = HatTrickRewardTypes::CASH;
  int value = 0;

  void Deserialize(const engine::Json& data);
  bool operator==(const HatTrickReward&) const = default;

  FIELDS(type, value)
};

// One turn.
struct HatTrickUserRewardDto {
  std::vector<HatTrickReward> reward;                       // under the hats, in their order
  bool hasPaid = false;                                     // for the second turn
  std::optional<std::int64_t> nextFreeRewardRemainingTime;  // ms from now; none where it wasn't told
  int paidTurnAmount = 0;                                   // cash
  bool goldHatRewardCollected = false;                      // the second turn is over
  int rewardMultiplier = 0;                                 // of the second turn
  std::optional<HatTrickReward> collectedReward;            // of the turn just played
  std::shared_ptr<HatTrickUserRewardDto> nextHatTrickUserRewardDto;
  TaskProgress taskProgressionDelta;  // of the turn just played

  void Deserialize(const engine::Json& data);
  // Until the next free turn: the innermost of a chain of turns counts.
  std::optional<std::int64_t> TimeToFreeTurn() const;

  FIELDS(reward, hasPaid, nextFreeRewardRemainingTime, paidTurnAmount, goldHatRewardCollected, rewardMultiplier,
         collectedReward, nextHatTrickUserRewardDto, taskProgressionDelta)
};
