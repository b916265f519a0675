#pragma once
// How far the way to the lobby is. The bar runs after a target that only grows.

#include "engine/Component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

class LoadingBar : public engine::Component {
 public:
  float Value() const;
  void SetValue(float value);
  void TurnOnGO(bool enable);  // shows it and sets it in motion, or hides it
  void StopLoadingAnim() { animation_.Stop(); }
  void UpdateLoadingPercentage(float percentageToAdd);

 protected:
  void OnStart() override;

 private:
  engine::Routine Animate();
  void Hop();

  engine::Ref<engine::Slider> loadingProgress_;
  engine::Ref<engine::Label> percentage_;
  engine::Ref<engine::Entity> pawn_;  // hops at each cell
  float loadingBarPercentage_ = 0;    // the target
  engine::RoutineHandle animation_;

  FIELDS(loadingProgress_, percentage_, pawn_)
};
