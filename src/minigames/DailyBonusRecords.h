#pragma once
// The bonus of each day: a fixed one, or one that grows through seven days.

#include <cstdint>
#include <string>

#include "engine/Json.h"
#include "foundation/OrderedMap.h"

struct DailyBonusMeta {
  std::int64_t coins = 0, gems = 0;

  FIELDS(coins, gems)
};

struct ProgressiveDBDay {
  bool Doubleup = false;
  std::int64_t Coins = 0;
  int Cash = 0, Xp = 0;
};

struct ProgressiveDailyBonusMeta {
  int CurrentDay = 0;
  OrderedMap<int, ProgressiveDBDay> RewardData;

  void Deserialize(const engine::Json& data);
};

// The bonus is claimed.
struct ClaimDailyBonusResponse {
  std::int64_t daily_bonus_value = 0, next_daily_bonus = 0;
  std::string rcpt;
  std::int64_t dlb_off = 0;
  DailyBonusMeta bMeta;
  ProgressiveDailyBonusMeta progressiveDbData;

  void Deserialize(const engine::Json& data);

  FIELDS(daily_bonus_value, next_daily_bonus, rcpt, dlb_off, bMeta)
};
