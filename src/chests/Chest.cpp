#include "chests/Chest.h"

#include "foundation/Clock.h"
#include "foundation/KeyTables.h"

void FragmentGuarantee::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"COMMON", common}, {"RARE", rare}, {"EPIC", epic}});
}

void Chest::Deserialize(const engine::Json& data) {
  ReadFitting(data, {{"chestId", chestId},
                     {"chestType", chestType},
                     {"chestName", chestName},
                     {"description", description},
                     {"timeToUnlock", timeToUnlock},
                     {"cashToUnlock", cashToUnlock},
                     {"cashToUnlockPerHour", cashToUnlockPerHour},
                     {"coinRange", coinRange},
                     {"cashRange", cashRange},
                     {"fragmentRange", fragmentRange},
                     {"fragmentGuarantee", fragmentGuarantee}});
  if (data.Has("opensAfterMilliseconds")) opensAt = Utils::MillisecondsFromNow(data["opensAfterMilliseconds"].Int64());
}
