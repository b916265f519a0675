#include "chests/Chest.h"

#include "foundation/Clock.h"
#include "protocol/Wire.h"

void FragmentGuarantee::Deserialize(const engine::Json& data) {
  ReadPresent(data, {{"COMMON", common}, {"RARE", rare}, {"EPIC", epic}});
}

void Chest::Deserialize(const engine::Json& data) {
  ReadPresent(data, {{"chestId", chestId},
                     {"chestType", chestType},
                     {"chestName", chestName},
                     {"description", description},
                     {"timeToUnlock", timeToUnlock},
                     {"cashToUnlock", cashToUnlock},
                     {"cashToUnlockPerHour", cashToUnlockPerHour},
                     {"coinRange", coinRange},
                     {"cashRange", cashRange},
                     {"fragmentRange", fragmentRange}});
  if (data.Has("opensAfterMilliseconds")) {
    std::int64_t now = Utils::MillisecondsNow();
    opensAt = now + std::min(data["opensAfterMilliseconds"].Int64(), std::numeric_limits<std::int64_t>::max() - now);
  }
  if (data.Has("fragmentGuarantee")) fragmentGuarantee.emplace().Deserialize(data["fragmentGuarantee"]);
}
