#pragma once

#include "engine/Toggle.h"

namespace engine {
class Label;
}

// A switch with a knob at its right when it is on, at its left when it is off, and the word for it.
class ToggleSlider : public engine::Toggle {
 public:
  // Shows a state; for code that has set the value without notice.
  void OnValuChanged(bool isOn);
  void OnLanguageChange();

 protected:
  void OnCreate() override;
  void OnStart() override { OnValuChanged(IsOn()); }

 private:
  void ShowWord(bool isOn);

  float buttonOffset_ = 0;  // of the knob from the middle
  engine::Ref<engine::Entity> toggleButtonTransform_;
  engine::Ref<engine::Label> statusText_;  // may be missing

  FIELDS(buttonOffset_, toggleButtonTransform_, statusText_)
};
