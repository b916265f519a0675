#include "inventory/ItemPicture.h"

#include "config/AssetController.h"
#include "config/ConfigurationController.h"
#include "engine/Image.h"
#include "foundation/FixedMap.h"

COMPONENT(ItemPicture)

namespace {

engine::Sprite PictureOfKind(InventoryCardType type) {
  static constexpr FixedMap<InventoryCardType, const char*, 3> pictures{
      {{{InventoryCardType::DICE, "inventory/kind-dice"},
        {InventoryCardType::FRAME, "inventory/kind-frame"},
        {InventoryCardType::BOARD, "inventory/kind-board"}}}};
  return engine::Sprite::Find(pictures.Get(type, "inventory/kind-emoji"));
}

}  // namespace

std::string ItemPicture::BundleOf(InventoryCardType type, const std::string& assetId) {
  const ConfigurationController& all = ConfigurationController::Instance();
  switch (type) {
    case InventoryCardType::DICE:
      return all.DiceConfiguration().GetDiceInfo(assetId).inventoryImageName;
    case InventoryCardType::FRAME:
      return all.FrameConfiguration().GetFrameInfo(assetId).AssetBundleName;
    case InventoryCardType::EMOJIPACK:
      return all.EmojiPackConfiguration().GetAssetBundleNameForInventory(assetId);
    case InventoryCardType::BOARD:
      return all.BoardConfiguration().GetBoardInfo(assetId).InventoryImgName;
    default:
      return "";
  }
}

engine::Sprite ItemPicture::Find(InventoryCardType type, const std::string& assetId) {
  const auto sprite = AssetController::Instance().GetThemeAssets<engine::Sprite>(BundleOf(type, assetId));
  return sprite ? *sprite : PictureOfKind(type);
}

bool ItemPicture::Show(InventoryCardType type, const std::string& assetId) {
  wanted_ = BundleOf(type, assetId);
  if (face_) face_->SetActive(type == InventoryCardType::FRAME);
  if (Take(wanted_)) return true;
  if (type == InventoryCardType::BOARD) {  // the others come with the login
    const BoardConfiguration& boards = ConfigurationController::Instance().BoardConfiguration();
    AssetController::Instance().DownloadBoardPictureOnDemand(boards.GetBoardInfo(assetId));
    if (Take(wanted_)) return true;
  }
  image_->SetSprite(PictureOfKind(type));
  if (!wanted_.empty()) Start(WaitFor(wanted_));
  return false;
}

bool ItemPicture::Take(const std::string& bundleName) {
  const auto sprite = AssetController::Instance().GetThemeAssets<engine::Sprite>(bundleName);
  if (sprite) image_->SetSprite(*sprite);
  return sprite.has_value();
}

engine::Routine ItemPicture::WaitFor(std::string bundleName) {
  co_await AssetController::Instance().GetAssetBundleAsync(bundleName);
  if (wanted_ == bundleName) Take(bundleName);  // it may show something else by now
}
