#pragma once
#include <cstdint>

// The last game, as the lobby remembers it.
struct GameSummary {
  bool Initialized = false, IsPrivate = false, IsOffline = false;
  std::int64_t BetAmount = 0;
  int FinalRank = -1;
};
