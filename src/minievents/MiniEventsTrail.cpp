#include "minievents/MiniEventsTrail.h"

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Label.h"

COMPONENT(MiniEventsTrail)

void MiniEventsTrail::Fly(int count, const engine::Sprite& keyIcon) {
  countText_->SetText(fmt::format("+{}", count));
  for (const auto& key : keyIcons_) key->SetSprite(keyIcon);
  entity().SetActive(true);
  animator_->Play("Trail_Game");
}

void MiniEventsTrail::Reset() { entity().SetActive(false); }
