#include "tutorials/WayArrows.h"

#include <cmath>

#include "engine/Template.h"
#include "foundation/Parts.h"

COMPONENT(WayArrows)

void WayArrows::Show(const std::vector<engine::Vec2>& places) {
  entity().SetActive(false);
  const std::size_t steps = places.empty() ? 0 : places.size() - 1;
  for (const auto& one : arrows_) ::Show(one, false);
  while (arrows_.size() < steps) arrows_.push_back(arrows_.empty() ? arrow_ : engine::Copy(arrow_, &entity()));
  for (std::size_t i = 0; i < steps; ++i) {
    const engine::Vec2 way = places[i + 1] - places[i], middle = (places[i] + places[i + 1]) * 0.5f;
    arrows_[i]->SetLocalPosition({middle, 0});
    arrows_[i]->SetLocalAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
  }
  count_ = steps;
  if (steps == 0) return;
  if (target_) target_->SetLocalPosition({places.back(), 0});
  entity().SetActive(true);
}

void WayArrows::OnEnable() { Start(Run()); }

engine::Routine WayArrows::Run() {
  for (;;) {
    for (const auto& arrow : arrows_) ::Show(arrow, false);
    for (std::size_t i = 0; i < count_; ++i) {
      ::Show(arrows_[i], true);
      co_await engine::Seconds(0.08);
    }
    co_await engine::Seconds(0.8);
  }
}
