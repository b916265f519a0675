#include "chests/Rewards.h"

#include "foundation/KeyTables.h"

void Rewards::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"coins", coins},
                     {"cash", cash},
                     {"xp", xp},
                     {"vorlPassTickets", vorlPassTickets},
                     {"chests", chestReward},
                     {"extraRewards", extraRewards},
                     {"fragments", fragments}});
}
