#pragma once
// How a reward looks, wherever the quest shows one: on the days, on their cards, before it is collected and as the
// prize.

#include <string>

#include "engine/Picture.h"

struct EventAssetConfig;

struct QuestRewardLook {
  engine::Sprite picture;  // none for an unknown kind
  std::string text;        // an amount or a name

  // Of one entry of QuestRewards. The event's own art shows its dice, if there is any.
  static QuestRewardLook Of(const std::string& kind, const std::string& value, const EventAssetConfig* art);
};
