#pragma once
// A button for a microphone, a camera, a sound or a picture, which shows whether that is on.

#include "engine/Component.h"

class VideoSwitch : public engine::Component {
 public:
  bool IsOn() const { return isOn_; }
  void SetOn(bool isOn);
  void SetInteractable(bool isInteractable);

 private:
  engine::Ref<engine::Entity> on_, off_;  // signs
  bool isOn_ = true;

  FIELDS(on_, off_)
};
