#include "rules/UserInputKelsa.h"

bool UserInputKelsa::ProcessUserInput(LocalGameState& game, const std::string& pid, const WsGameMessage<void>& packet) {
  const LocalGamePlayer* player = game.GetCurrentActiveUser();
  return player && player->Pid == pid && TakeDebugDice(game, packet);
}
