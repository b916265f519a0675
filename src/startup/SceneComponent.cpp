#include "startup/SceneComponent.h"

#include "engine/Template.h"
#include "engine/Touch.h"
#include "foundation/SoundManager.h"

COMPONENT(SceneComponent)

void SceneComponent::OnFrame() {
  if (!engine::BackKey::IsPressed()) return;
  SoundManager::Instance().PlaySound(SOUNDS::CLICK_2, SOUNDPOOL::COMMON);
  OnKeyBack();
}
