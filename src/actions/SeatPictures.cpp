#include "actions/SeatPictures.h"

#include "board/Board.h"
#include "board/PlayerComponent.h"
#include "profile/ProfilePicComponent.h"

using engine::Ref;

std::vector<Ref<ProfilePicComponent>> PicturesOf(const Board& board, int playerIndex) {
  std::vector<Ref<ProfilePicComponent>> all;
  if (const Ref<PlayerComponent> seat = board.GetPlayerComponent(playerIndex)) all.push_back(seat->ProfilePicComponent);
  if (const Ref<engine::Entity> video = board.GetAgoraPlayerComponent(playerIndex))
    all.push_back(video->GetInChildren<ProfilePicComponent>());
  std::erase_if(all, [](const auto& picture) { return !picture; });
  return all;
}
