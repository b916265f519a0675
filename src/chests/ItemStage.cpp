#include "chests/ItemStage.h"

#include "board/DiceSkin.h"
#include "chests/InventoryController.h"
#include "config/AssetController.h"
#include "config/ConfigurationController.h"
#include "engine/Template.h"
#include "foundation/Feedback.h"
#include "foundation/SoundManager.h"
#include "foundation/SpineAnim.h"
#include "lobby/ProfilePicComponent.h"
#include "startup/UserController.h"

COMPONENT(ItemStage)

void ItemStage::Show(InventoryCardType type, const std::string& assetId) {
  Clear();
  type_ = type;
  assetId_ = assetId;
  AssetController::Instance().OnAssetBundleLoaded.Add(this, &ItemStage::OnBundleLoaded);
  Look();
  if (!isThere_) Utils::ShowSpinner(busy, 2);
}

void ItemStage::Clear() {
  AssetController::Instance().OnAssetBundleLoaded.Remove(this, &ItemStage::OnBundleLoaded);
  Utils::HideSpinner(busy);
  dice->SetActive(false);
  frame->SetActive(false);
  if (emoji->ChildCount() > 0) SoundManager::Instance().StopPlayingOneShot();
  for (const auto& old : emoji->Children()) engine::Destroy(old);
  isThere_ = false;
}

void ItemStage::OnBundleLoaded() {
  if (!isThere_) Look();
}

void ItemStage::Look() {
  using enum InventoryCardType;
  isThere_ = type_ == DICE ? ShowDice() : type_ == FRAME ? ShowFrame() : type_ == EMOJI && ShowEmoji();
  if (isThere_) Utils::HideSpinner(busy);
}

bool ItemStage::ShowDice() {
  const bool isThere = skin->ShowDice(assetId_);
  dice->SetActive(isThere);
  return isThere;
}

bool ItemStage::ShowFrame() {
  if (assetId_ != "default" && !InventoryController::Instance().GetFrameAssetBundle(assetId_)) return false;
  frame->SetActive(true);
  picture->SetProfilePicture(TheUser().snuid, TheUser().sn_avatar_id);
  picture->SetInventoryFrameId(assetId_);
  return true;
}

bool ItemStage::ShowEmoji() {
  const EmojiInfo& info = ConfigurationController::Instance().EmojiConfiguration().GetInfo(assetId_);
  const AssetController::BundlePtr bundle = AssetController::Instance().GetAssetBundle(info.AssetBundleName);
  if (!bundle || !bundle->Has(info.SoundName)) return false;
  const auto skeleton = bundle->Load<engine::SkeletonData>(info.SkeletonName);
  if (!skeleton) return false;

  const engine::Ref<SpineAnim> figure = engine::Template::Find("chests/Emoji").Make(emoji)->Get<SpineAnim>();
  figure->skeletonDataAsset = *skeleton;
  figure->TimeScale = info.AnimTimeScale;
  figure->EnableDestroy(false);
  const auto sound = SoundManager::Instance().PlayOneShotSound(info.SoundName, bundle.get(), SOUNDPOOL::COMMON);
  if (sound && repeatsSound) figure->SetAnimAudioClip(sound->Sound());
  return true;
}
