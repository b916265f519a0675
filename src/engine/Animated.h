#pragma once
// What moves on by itself in every frame while it is switched on: animators and skeletons.

#include "engine/Object.h"

namespace engine {

class Animated {
 public:
  float Speed() const { return speed_; }
  void SetSpeed(float factor) { speed_ = factor; }

  static void AdvanceAll();  // after the tweens

 protected:
  Animated() = default;
  Animated(const Animated&) = delete;
  virtual ~Animated() = default;

  virtual void Advance(double seconds) = 0;
  void Join();  // as it is switched on
  void Leave();
  void BeginNow();  // what has passed until now is not advanced any more

  float speed_ = 1;
  bool unscaled_ = false;  // in real time

 private:
  double Now() const;
  bool isJoined_ = false;
  double seen_ = 0;
};

}  // namespace engine
