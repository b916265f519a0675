#include "config/ConfigRecords.h"

#include "foundation/KeyTables.h"

void MicroWinKillSwitchConfig::Deserialize(const engine::Json& data) {
  ReadExpected("Micro win config", data,
               {{"home_lane_active", isHomeLaneAnimationActive},
                {"kill_anim_active", isKillAnimationActive},
                {"token_out_of_nest_active", isTokenOutOfNestAnimationActive},
                {"blockades_active", isBlockadeAnimationActive},
                {"safe_space_active", isSafeSpaceAnimationActive},
                {"achievements_active", isAchievementsAnimationActive}});
}
