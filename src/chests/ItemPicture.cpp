#include "chests/ItemPicture.h"

#include "config/AssetController.h"
#include "config/ConfigurationController.h"
#include "engine/Image.h"
#include "foundation/FixedMap.h"

COMPONENT(ItemPicture)

namespace {

const char* PictureOfKind(InventoryCardType type) {
  static constexpr FixedMap<InventoryCardType, const char*, 2> pictures{
      {{{InventoryCardType::FRAME, "lobby/profile"}, {InventoryCardType::DICE, "ui/dice"}}}};
  return pictures.Get(type, "chests/piece");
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

void ItemPicture::Show(InventoryCardType type, const std::string& assetId) {
  wanted_ = BundleOf(type, assetId);
  if (type == InventoryCardType::BOARD) {
    const BoardInfo& board = ConfigurationController::Instance().BoardConfiguration().GetBoardInfo(assetId);
    if (!wanted_.empty()) AssetController::Instance().DownloadBoardPictureOnDemand(board);
  }
  if (Take(wanted_)) return;
  image_->SetSprite(engine::Sprite::Find(PictureOfKind(type)));
  if (!wanted_.empty()) Start(WaitFor(wanted_));
}

bool ItemPicture::Take(const std::string& bundleName) {
  const AssetController::BundlePtr bundle = AssetController::Instance().GetAssetBundle(bundleName);
  const auto sprite = bundle ? bundle->Load<engine::Sprite>(bundleName) : std::nullopt;
  if (sprite) image_->SetSprite(*sprite);
  return sprite.has_value();
}

engine::Routine ItemPicture::WaitFor(std::string bundleName) {
  co_await AssetController::Instance().GetAssetBundleAsync(bundleName);
  if (wanted_ == bundleName) Take(bundleName);  // it may show something else by now
}
