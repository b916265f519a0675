#include "board/PowerToggle.h"

#include "engine/Animator.h"
#include "engine/Template.h"
#include "engine/Toggle.h"
#include "foundation/Parts.h"

COMPONENT(PowerToggle)

void PowerToggle::OnCreate() { toggle = entity().Get<engine::Toggle>(); }
void PowerToggle::GlowOn() { Show(Glow, true); }
void PowerToggle::GlowOff() { Show(Glow, false); }

void PowerToggle::Play(const char* animation) {
  if (auto animator = entity().Get<engine::Animator>()) animator->Play(animation);
}
