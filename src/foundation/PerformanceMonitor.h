#pragma once
// Reports the device once a run, and with it how much memory the run before took and how fast its frames came.

#include "engine/Component.h"
#include "engine/Device.h"
#include "engine/Routine.h"

namespace engine {
struct Scene;
}

class PerformanceMonitor : public engine::Component {
 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void OnSceneChanged(const engine::Scene& scene);
  engine::Routine Sample();

  engine::MemoryUse peaks_;
  int avgFrameRate_ = 0;  // over the whole run
  bool isMeasuringFrames_ = false;
};
