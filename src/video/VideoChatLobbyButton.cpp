#include "video/VideoChatLobbyButton.h"

#include "engine/Entity.h"
#include "engine/Tween.h"

COMPONENT(VideoChatLobbyButton)

void VideoChatLobbyButton::OnStart() {
  constexpr float kHeight = 13, kTime = 0.45f;  // units, seconds
  engine::MoveAnchoredY(&entity(), entity().Anchored().y + kHeight, kTime).BackAndForth();
}
