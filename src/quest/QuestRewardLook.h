#pragma once
// How a reward looks, wherever the quest shows one: on the days, on their cards, before it is collected and as the
// prize.

#include "engine/Component.h"
#include "engine/Picture.h"
#include "quest/QuestConfig.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
struct EventAssetConfig;

struct QuestRewardLook {
  engine::Sprite picture;  // none for an unknown kind
  std::string text;        // an amount or a name

  // Of one entry of QuestRewards. The event's own art shows its dice, if there is any.
  static QuestRewardLook Of(const std::string& kind, const std::string& value, const EventAssetConfig* art,
                            int decimals = 2);
};

// One reward, or two side by side; of more the last one.
class QuestRewardPictures : public engine::Component {
 public:
  void Show(const QuestRewards& rewards, const EventAssetConfig* art);

 private:
  // Of one alone, then of two.
  std::vector<engine::Ref<engine::Image>> pictures_;
  std::vector<engine::Ref<engine::Label>> texts_;  // there may be none

  FIELDS(pictures_, texts_)
};
