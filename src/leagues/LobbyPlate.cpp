#include "leagues/LobbyPlate.h"

#include "engine/Image.h"
#include "engine/Label.h"

std::array<engine::Entity*, 4> LobbyPlate::Parts() const {
  return {&*words, &BadgeLayer->entity(), &*Tala, &*LoadingAnimationLayer};
}

void LobbyPlate::OnCreate() {
  std::ranges::transform(Parts(), usual_.begin(), [](const engine::Entity* part) { return part->Place(); });
}

void LobbyPlate::LayOut() {
  constexpr float kRoomForTitle = 300, kSmall = 0.56f;
  constexpr engine::RectPlace kBelow{.min = {0, 0}, .max = {1, 0}, .pivot = {0.5f, 0}, .at = {0, 8}, .size = {-28, 44}};
  const bool hasRoom = entity().Size().x >= kRoomForTitle;
  ButtonTitle->SetActive(hasRoom);
  InfoText->SetHorizontalAlign(hasRoom ? engine::Horizontal::Left : engine::Horizontal::Centre);
  const auto parts = Parts();
  for (std::size_t i = 0; i < parts.size(); ++i)
    parts[i]->SetPlace(hasRoom  ? usual_[i]
                       : i == 0 ? kBelow
                                : engine::RectPlace{.at = {0, 32}, .size = usual_[i].size * kSmall});
}
