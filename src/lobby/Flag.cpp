#include "lobby/Flag.h"

#include "engine/Template.h"

COMPONENT(Flag)

void Flag::SetFlag(const std::string& country) {
  const std::string name = "CountryFlags/" + (country.empty() ? "GLO" : country);
  if (engine::Sprite::Exists(name)) flag_->SetSprite(engine::Sprite::Find(name));
}
