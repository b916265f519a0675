#pragma once
// A reward of the season as it looks everywhere: on its tier, behind the shortcut, and when it is offered later.

#include "engine/Component.h"
#include "engine/Picture.h"
#include "foundation/Enums.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class ItemPicture;
class NameInGold;
struct VorlPassReward;

struct SeasonRewardLook {
  engine::Sprite picture;  // none for an item, whose own may still be on its way
  InventoryCardType item = InventoryCardType::NONE;
  std::string assetId;
  std::string amount;       // empty for one thing
  float scale = 1;          // of the picture
  bool isGoldName = false;  // that of the player stands for it

  static SeasonRewardLook Of(const VorlPassReward& reward);
  static std::string Count(std::int64_t number);  // "x2.5K"
};

// See assets/pass/Reward.xml.
class SeasonRewardPicture : public engine::Component {
 public:
  void Show(const SeasonRewardLook& look);

 private:
  engine::Ref<engine::Image> picture_;
  engine::Ref<ItemPicture> item_;
  engine::Ref<engine::Label> amount_;
  engine::Ref<NameInGold> name_;

  FIELDS(picture_, item_, amount_, name_)
};
