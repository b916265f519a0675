#pragma once
// The dice, frames, emojis and boards that the player owns, and those in use.

#include "chests/InventoryRecords.h"
#include "foundation/AbstractController.h"

class InventoryController : public AbstractController<InventoryController> {
 public:
  // The orders in which this player sees them; an empty name stands for the usual one.
  ::InventoryOrdering InventoryOrdering;
  std::string EmojiOrdering;
};
