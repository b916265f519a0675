#pragma once
// The look and the sound of a die.

#include "engine/Component.h"
#include "engine/Sound.h"

class DiceSkin : public engine::Component {
 public:
  const engine::Clip& GetRollSound() const { return RollSound; }  // none for a skin without one
  // From `start` to `end` seconds, 0 for all of it. The usual sound where the skin has none, or isn't to use it.
  void playDiceRollSFXSound(float start, float end, bool playNormalSfx);
  void PlayAnimation(int number, bool hasDouble, bool playNormalSfx);  // as a value is shown

 private:
  engine::Clip RollSound;

  FIELDS(RollSound)
};
