#include "minigames/GenericDiceFunctionality.h"

#include "board/DiceFaces.h"
#include "engine/Time.h"
#include "foundation/SoundManager.h"

COMPONENT(GenericDiceFunctionality)

void GenericDiceFunctionality::TryRolling() {
  roll_.Stop();
  Logo->SetActive(false);
  PlayInGame(SOUNDS::DICE_ROLL);
  roll_ = Start(Roll());
}

engine::Routine GenericDiceFunctionality::Roll() {
  for (;;) {
    const engine::Vec3 axis = DiceFaces::AnyAxis();
    for (float left = DiceSpeed; left > 0; left -= engine::Time::Delta()) {
      co_await engine::NextFrame();
      Body->SetLocalTurn(engine::Turn::About(axis, DiceFaces::kTumble * engine::Time::Delta()) * Body->LocalTurn());
    }
  }
}

void GenericDiceFunctionality::DiceSettle(int value) {
  roll_.Stop();
  Body->SetLocalAngles(DiceFaces::Of(value));
  Logo->SetActive(!DiceFaces::IsFace(value));
}
