#include "tutorials/Glide.h"

#include "engine/Time.h"

engine::Routine Glide(float seconds, engine::Ease ease, std::function<void(float way)> show) {
  const engine::Curve curve(ease);
  const double begin = engine::Time::Now();
  for (float part = 0; part < 1;) {
    co_await engine::NextFrame();
    part = std::min(static_cast<float>(engine::Time::Now() - begin) / seconds, 1.0f);
    show(curve.At(part));
  }
}
