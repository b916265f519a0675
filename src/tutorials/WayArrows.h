#pragma once
// Arrows that light up one after the other along a way over the board, again and again.

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"

class WayArrows : public engine::Component {
 public:
  // From the first place to the last, in this one's space. Without two there is nothing to show.
  void Show(const std::vector<engine::Vec2>& places);

 protected:
  void OnEnable() override;

 private:
  engine::Routine Run();

  engine::Ref<engine::Entity> arrow_;   // the first of them
  engine::Ref<engine::Entity> target_;  // a ring at the end; may be absent
  std::vector<engine::Ref<engine::Entity>> arrows_;
  std::size_t count_ = 0;  // of them that this way needs

  FIELDS(arrow_, target_)
};
