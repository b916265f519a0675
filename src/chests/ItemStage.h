#pragma once
// Something to collect, large and as it is in a game: dice turn under a finger, frames lie around the player's own
// picture, emojis play. What is still on its way comes by itself. See assets/chests/ItemStage.xml.

#include "engine/Component.h"
#include "foundation/Enums.h"

class DiceSkin;
class ProfilePicComponent;

class ItemStage : public engine::Component {
 public:
  void Show(InventoryCardType type, const std::string& assetId);  // of emojis a single one
  void Clear();
  bool IsThere() const { return isThere_; }

 private:
  void Look();
  void OnBundleLoaded();
  bool ShowDice();
  bool ShowFrame();
  bool ShowEmoji();

  engine::Ref<engine::Entity> dice, frame, emoji, busy;
  engine::Ref<DiceSkin> skin;
  engine::Ref<ProfilePicComponent> picture;
  bool repeatsSound = true;  // with each round of an emoji

  InventoryCardType type_ = InventoryCardType::NONE;
  std::string assetId_;
  bool isThere_ = false;

  FIELDS(dice, frame, emoji, busy, skin, picture, repeatsSound)
};
