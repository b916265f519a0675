#pragma once
// The picture of something that can be collected. Its look may still be on its way; until then that of its kind stands
// for it.

#include "engine/Component.h"
#include "engine/Picture.h"
#include "foundation/Enums.h"

namespace engine {
class Image;
}

class ItemPicture : public engine::Component {
 public:
  bool Show(InventoryCardType type, const std::string& assetId);  // false while its own is on its way
  // Empty for what has none.
  static std::string BundleOf(InventoryCardType type, const std::string& assetId);
  static engine::Sprite Find(InventoryCardType type, const std::string& assetId);  // or that of its kind
  // Some frames move. False for the others, and while its look is on its way.
  static bool InstantiateAnimatedFrame(const engine::Ref<engine::Entity>& parent, const std::string& frameId);

 private:
  struct Place {
    std::string bundle, picture;  // in it
  };
  static Place PlaceOf(InventoryCardType type, const std::string& assetId);
  static engine::Sprite Load(const Place& place);  // none while it is on its way
  bool Take();
  void OnBundleLoaded(const std::string& type, const std::string& name);

  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Entity> face_;         // for frames, which lie around it; there may be none
  engine::Ref<engine::Entity> movingFrame_;  // in the place of the image; the same
  Place wanted_;
  std::string frameId_;

  FIELDS(image_, face_, movingFrame_)
};
