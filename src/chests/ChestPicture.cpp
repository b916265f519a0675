#include "chests/ChestPicture.h"

#include "engine/Animator.h"
#include "engine/Image.h"
#include "foundation/Constants.h"
#include "foundation/KeyTables.h"
#include "foundation/Sounds.h"

COMPONENT(ChestPicture)

namespace {

constexpr engine::Color Light(int r, int g, int b) { return engine::Color::Bytes(r, g, b); }

constexpr ChestLook kLooks[] = {
    {CHEST_TYPE::GOLD_CHEST, "gold", Light(255, 224, 122), SOUNDS::DARU_CHEST_SHAKE_EPIC, SOUNDS::DARU_CHEST_OPEN_EPIC},
    {CHEST_TYPE::SILVER_CHEST, "silver", Light(214, 226, 255), SOUNDS::DARU_CHEST_SHAKE_RARE,
     SOUNDS::DARU_CHEST_OPEN_RARE},
    {CHEST_TYPE::BRONZE_CHEST, "bronze", Light(255, 190, 130), SOUNDS::DARU_CHEST_SHAKE_BRONZE,
     SOUNDS::DARU_CHEST_OPEN_BRONZE},
    {CHEST_TYPE::STARTER_CHEST, "starter", Light(190, 170, 255), SOUNDS::DARU_CHEST_SHAKE_COMMON,
     SOUNDS::DARU_CHEST_OPEN_COMMON},
    {CHEST_TYPE::MINI_EVENTS_CHEST, "ruby", Light(255, 170, 190), SOUNDS::DARU_CHEST_SHAKE_EPIC,
     SOUNDS::DARU_CHEST_OPEN_EPIC},
    {"DIAMOND", "diamond", Light(180, 235, 255), SOUNDS::DARU_CHEST_SHAKE_EPIC, SOUNDS::DARU_CHEST_OPEN_EPIC},
    {"EMERALD", "emerald", Light(170, 255, 190), SOUNDS::DARU_CHEST_SHAKE_EPIC, SOUNDS::DARU_CHEST_OPEN_EPIC},
    {"RUBY", "ruby", Light(255, 170, 190), SOUNDS::DARU_CHEST_SHAKE_EPIC, SOUNDS::DARU_CHEST_OPEN_EPIC},
};

}  // namespace

const ChestLook* ChestLook::Find(std::string_view chestType) {
  auto found =
      std::ranges::find_if(kLooks, [&](const ChestLook& one) { return WordIndex(chestType, {one.type}).has_value(); });
  return found == std::end(kLooks) ? nullptr : found;
}

engine::Sprite ChestLook::Picture(const char* lid) const {
  return engine::Sprite::Find(fmt::format("chests/{}-{}", folder, lid));
}

std::string ChestLook::NameToken() const { return fmt::format("CHEST_{}_TEXT_TOKEN", type); }

void ChestPicture::Show(const ChestLook* look) {
  entity().SetActive(look);
  if (!look) return;
  for (const auto& [image, lid] : {std::pair(closed_, "closed"), {ajar_, "ajar"}, {open_, "open"}}) {
    image->SetSprite(look->Picture(lid));
    image->SetNativeSize();
  }
  for (const auto& light : lights_) light->SetTint(look->light);
  animator_->Reset();
}

void ChestPicture::DimWhenDone() { animator_->SetBool("empty", true); }

void ChestPicture::Play(const char* state) {
  if (entity().IsActive()) animator_->Play(state);
}
