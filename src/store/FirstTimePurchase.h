#pragma once
// On the card of a pack that brings more the first time: the occasion and the extra take turns.

#include <cstdint>

#include "engine/Component.h"

class FirstTimePurchase : public engine::Component {
 public:
  void SetText(std::int64_t extra);
  // One card of a row after another, then the whole row rests.
  void StartAnimation(int order, int totalCards);
  void BounceOption();  // in place of that, both pulse where they are

 private:
  engine::Ref<engine::Entity> first, extra;

  OPERATIONS(BounceOption)
  FIELDS(first, extra)
};
