#include "board/DiceSkin.h"

#include "engine/Template.h"
#include "foundation/SoundManager.h"

COMPONENT(DiceSkin)

void DiceSkin::playDiceRollSFXSound(float start, float end, bool playNormalSfx) {
  if (playNormalSfx && RollSound)
    SoundManager::Instance().PlaySound(RollSound, SOUNDPOOL::GAME, start, end);
  else
    SoundManager::Instance().PlaySound(SOUNDS::DICE_ROLL, SOUNDPOOL::GAME);
}

void DiceSkin::PlayAnimation(int number, bool hasDouble, bool playNormalSfx) {}
