#pragma once
// Saves power: everything is drawn at full rate only while something moves or a finger is on the screen. Input, logic
// and tweens run in every frame all the same.

#include "foundation/AbstractController.h"

class FrameRateController : public AbstractController<FrameRateController> {
 public:
  // For some seconds from now, whatever else happens.
  void HoldFullRate(float seconds);

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  int SlowInterval() const;
  int ChooseInterval();

  int screenRefreshRate_ = 0;  // the display's, and one
  bool ignore_ = false;        // the hold is on
  float ignoreTimer_ = 1.5f;   // seconds that are left of it
};
extern template void AbstractController<FrameRateController>::Make();

// Keeps the full rate while the scroll view beside it moves.
class ScrollFPSControl : public engine::Component {
 public:
  void ControlFps();

 protected:
  void OnCreate() override;
};
