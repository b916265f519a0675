#include "chests/InventoryController.h"

#include "config/AssetController.h"
#include "config/ConfigurationController.h"

static const ConfigurationController& Configurations() { return ConfigurationController::Instance(); }

OrderedMap<std::string, std::string> InventoryController::ItemsInUse() const {
  OrderedMap<std::string, std::string> items;
  const auto& [dice, frame, board] = CurrentInventoryAsset;
  for (const auto& [kind, id] : {std::pair("dice", &dice), {"frame", &frame}, {"board", &board}})
    if (!id->empty()) items[kind] = *id;
  return items;
}

InventoryController::BundlePtr InventoryController::GetDiceAssetBundle(const std::string& diceId) const {
  const auto& all = Configurations().DiceConfiguration();
  if (!all.HasDiceInfo(diceId)) return nullptr;
  const DiceInfo& dice = all.GetDiceInfo(diceId);
  AssetController::Instance().DownloadDiceAssetOnDemand(dice);
  return AssetController::Instance().GetAssetBundle(dice.assetBundleName);
}

InventoryController::BundlePtr InventoryController::GetDiceObjAssetBundle(const std::string& diceId) const {
  const auto& all = Configurations().DiceConfiguration();
  return AssetController::Instance().GetAssetBundle(all.GetInfo(all.GetDiceInfo(diceId).objId).assetBundleName);
}

InventoryController::BundlePtr InventoryController::GetFrameAssetBundle(const std::string& frameId) const {
  const FrameInfo& frame = Configurations().FrameConfiguration().GetFrameInfo(frameId);
  AssetController::Instance().DownloadFrameAssetOnDemand(frame);
  return AssetController::Instance().GetAssetBundle(frame.AssetBundleName);
}
