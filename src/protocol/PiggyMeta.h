#pragma once
// What a game has put into the piggy banks of the player and of his table, where that is told by itself. The result of
// a game has it among the rest.

#include "protocol/PacketConstants.h"
#include "protocol/Wire.h"

struct PiggyMeta {
  std::int64_t PiggyUserContribution = 0, PiggyGameContribution = 0;

  void Deserialize(const engine::Json& data) {
    ReadAlways(data, {{PacketConstants::FID::PIGGY_USER_CONTRIBUTION, PiggyUserContribution},
                      {PacketConstants::FID::PIGGY_GAME_CONTRIBUTION, PiggyGameContribution}});
  }

  FIELDS(PiggyUserContribution, PiggyGameContribution)
};
