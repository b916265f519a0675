#pragma once
// Keys that a player has earned at the table fly to his seat and land on a plate with their number.

#include "board/SeatParts.h"
#include "engine/Component.h"
#include "engine/Picture.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

class MiniEventsTrail : public engine::Component, public ISeatTrail {
 public:
  void Fly(int count, const engine::Sprite& keyIcon);
  void Reset() override;

 private:
  engine::Ref<engine::Label> countText_;
  std::vector<engine::Ref<engine::Image>> keyIcons_;
  engine::Ref<engine::Animator> animator_;

  FIELDS(countText_, keyIcons_, animator_)
};
