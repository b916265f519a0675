#include "session/CollectionEventModel.h"

#include "protocol/PacketConstants.h"

namespace FID = PacketConstants::FID;

void CollectionEventModel::Deserialize(const engine::Json& data) {
  ReadPresent(data,
              {{FID::COLLECTION_EVENT_TYPE, CollectionEventType_}, {FID::COLLECTABLES_UPDATED, CollectablesUpdated_}});
  if (engine::Json cells = data[FID::COLLECTION_EVENTS_COLLECTABLES]; cells.IsList()) {
    AllCollectables_.clear();
    ReadValue(cells, AllCollectables_);
  }
}
