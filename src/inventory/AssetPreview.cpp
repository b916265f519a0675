#include "inventory/AssetPreview.h"

#include <numbers>

#include "engine/Time.h"

COMPONENT(AssetPreview)

namespace {

constexpr float kFastest = 21;  // radians a second
constexpr float kDegrees = 180 / std::numbers::pi_v<float>;

}  // namespace

void AssetPreview::OnEnable() {
  speed_ = {-initialRotationSpeed, -initialRotationSpeed};
  drag_ = 0;
}

void AssetPreview::Follow(const engine::Touch& touch) {
  if (!touchRotationAllowed) return;
  speed_ = engine::Vec3(touch.delta.y, -touch.delta.x) * (engine::Time::Delta() * rotationSpeed);
  if (const float speed = Length(speed_); speed > kFastest) speed_ = speed_ * (kFastest / speed);
  drag_ = angularDrag;
}

void AssetPreview::OnFrame() {
  const float time = engine::Time::Delta(), speed = Length(speed_);
  if (speed <= 0) return;
  Dice->SetLocalTurn(engine::Turn::About(speed_ * (1 / speed), speed * time * kDegrees) * Dice->LocalTurn());
  speed_ = speed_ * std::max(0.0f, 1 - drag_ * time);
}
