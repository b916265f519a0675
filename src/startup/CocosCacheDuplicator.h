#pragma once
// Takes over the settings of the app before this one, which was another program under the same name.

#include "foundation/AbstractController.h"

class CocosCacheDuplicator : public AbstractController<CocosCacheDuplicator> {
 public:
  // At the start, before the settings are read; again only when that app was in use meanwhile.
  void CheckAndTransferDataFromCocos();
};
extern template void AbstractController<CocosCacheDuplicator>::Make();
