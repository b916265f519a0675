#pragma once
// The levels of players, by the experience that each takes.

#include <cstdint>
#include <string_view>

#include "foundation/FixedMap.h"

struct LevelInfo {
  int Level = 0;
  std::int64_t Xp = 0;  // at least
};

struct PlayerLevelsConfig {
  int Version = 0;
  tsl::ordered_map<int, LevelInfo> LevelInfoMap;

  void ParseLevelConfigJson(std::string_view text);
  int GetLevelForXp(std::int64_t xp) const;        // 0 below the first level
  std::int64_t GetMinXpForLevel(int level) const;  // -1 when there is no such level
};
