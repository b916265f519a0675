#include "tutorials/InventoryFtueController.h"

#include "engine/Json.h"
#include "inventory/InventoryController.h"

using enum InventoryCardType;

void InventoryFtueController::Deserialize(const engine::Json& inventoryItems) {
  m_ftueInventoryItems.clear();
  for (InventoryCardType type : {DICE, FRAME})
    if (const engine::Json item = inventoryItems[InventoryController::GetTypeString(type)];
        item.IsObject() && item.Has("packId") && item.Has("assetId"))
      m_ftueInventoryItems[type] = {item["packId"].Text(), item["assetId"].Text()};
}

const InventoryItem& InventoryFtueController::Item(InventoryCardType type) const {
  static const InventoryItem none;
  const auto found = m_ftueInventoryItems.find(type);
  return found == m_ftueInventoryItems.end() ? none : found->second;
}

bool InventoryFtueController::CanShowFtue() const {
  return std::ranges::none_of(m_ftueInventoryItems, [](const auto& item) {
    return InventoryController::Instance().IsAssetOwned(InventoryController::GetTypeString(item.first),
                                                        item.second.assetId);
  });
}

bool InventoryFtueController::isFtueAsset(InventoryCardType type, const std::string& id) const {
  const auto found = m_ftueInventoryItems.find(type);
  return found != m_ftueInventoryItems.end() && found->second.packId == id;
}

void InventoryFtueController::PurchaseComplete(InventoryCardType type, const std::string& id) {
  if (isFtueAsset(type, id))
    m_OnSubStepComplete(type == DICE ? InventoryFtueStep::DICE_HIGH : InventoryFtueStep::FRAME_HIGH);
}

void InventoryFtueController::UseComplete(InventoryCardType type, const std::string& id) {
  if (isFtueAsset(type, id))
    m_OnSubStepComplete(type == DICE ? InventoryFtueStep::DICE_USE : InventoryFtueStep::FRAME_USE);
}
