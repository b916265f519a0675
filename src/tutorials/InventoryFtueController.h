#pragma once
// Shows new players around the inventory with one die and one frame that the server has chosen for them: unlock the
// die, use it, and then the same with the frame. InventoryPopupFtue leads through it.

#include <map>
#include <string>

#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

namespace engine {
class Json;
}

enum class InventoryFtueStep { NONE, DICE_HIGH, DICE_USE, FRAME_TAB_HIGH, FRAME_HIGH, FRAME_USE };

struct InventoryItem {
  std::string packId, assetId;
};

class InventoryFtueController : public AbstractController<InventoryFtueController> {
 public:
  void Deserialize(const engine::Json& inventoryItems);
  bool CanShowFtue() const;  // he has neither of them yet

  bool isFtueAsset(InventoryCardType type, const std::string& id) const;                    // by its pack
  std::string getFtueAssetPack(InventoryCardType type) const { return Item(type).packId; }  // empty for none
  std::string getFtueAssetId(InventoryCardType type) const { return Item(type).assetId; }

  // ---- What the player does in the inventory
  void PurchaseComplete(InventoryCardType type, const std::string& id);
  void UseComplete(InventoryCardType type, const std::string& id);
  void FrameTabClick() { m_OnSubStepComplete(InventoryFtueStep::FRAME_TAB_HIGH); }
  engine::Event<InventoryFtueStep> m_OnSubStepComplete;

 private:
  const InventoryItem& Item(InventoryCardType type) const;

  std::map<InventoryCardType, InventoryItem> m_ftueInventoryItems;
};
