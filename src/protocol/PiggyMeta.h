#pragma once
// The amounts that a game has added to the piggy banks of the player and of the table, for messages that contain only
// these. A game's result includes them among its other fields.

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
