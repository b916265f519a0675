#pragma once
// The dice, frames, emojis and boards that the player owns, and those in use.

#include <memory>

#include "chests/InventoryRecords.h"
#include "foundation/AbstractController.h"

namespace engine {
class Bundle;
}

class InventoryController : public AbstractController<InventoryController> {
 public:
  InventoryAssetUsed CurrentInventoryAsset;
  OrderedMap<std::string, std::string> ItemsInUse() const;  // by kind, "dice"

  // ---- The looks of an item. One that isn't there is fetched, and none until then.
  using BundlePtr = std::shared_ptr<engine::Bundle>;
  BundlePtr GetDiceAssetBundle(const std::string& diceId) const;
  BundlePtr GetDiceObjAssetBundle(const std::string& diceId) const;  // its shape, which comes with it
  BundlePtr GetFrameAssetBundle(const std::string& frameId) const;

  // The orders in which this player sees them; an empty name stands for the usual one.
  ::InventoryOrdering InventoryOrdering;
  std::string EmojiOrdering;
};
