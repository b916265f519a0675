#pragma once
// What the server tells of the player's things.

#include <string>

#include "engine/Fields.h"

// The names of the orders in which items are shown.
struct InventoryOrdering {
  std::string dice, frame, emojiPack, board;

  FIELDS(dice, frame, emojiPack, board)
};
