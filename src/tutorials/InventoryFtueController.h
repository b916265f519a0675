#pragma once
// Shows new players around the inventory.

#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

class InventoryFtueController : public AbstractController<InventoryFtueController> {
 public:
  std::string getFtueAssetPack(InventoryCardType) const { return ""; }  // that it is about; empty for none
};
