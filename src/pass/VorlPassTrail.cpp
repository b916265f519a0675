#include "pass/VorlPassTrail.h"

#include "engine/Animator.h"
#include "engine/Image.h"

COMPONENT(VorlPassTrail)

void VorlPassTrail::Init(int) { entity().SetActive(true); }
void VorlPassTrail::Init(const engine::Sprite& icon) { keyIcon->SetSprite(icon); }

void VorlPassTrail::ResetTrail() {
  animator_->Play("Empty");
  entity().SetActive(false);
}

void VorlPassTrail::AnimateGameSceneTrail() {
  animator_->Play("Trail_Game");
  After("hide", 2, [this] { entity().SetActive(false); });
}
