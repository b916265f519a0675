#include "rules/AbstractLocalKelsa.h"

#include "engine/Object.h"
#include "protocol/OutgoingMessages.h"
#include "rules/StartAndEndKelsas.h"
#include "rules/UserInputKelsa.h"

std::string AbstractLocalKelsa::GetKelsaName() const { return engine::ShortTypeName(typeid(*this)); }

KelsaPtr AbstractLocalKelsa::GetNextKelsa(LocalGameState& game) {
  switch (game.GameStateEnum) {
    case GameStateEnum::WAITING_FOR_ROLL_ACTION:
    case GameStateEnum::WAITING_FOR_PAWN_MOVEMENT_ACTION:
      return std::make_shared<UserInputKelsa>();
    case GameStateEnum::GAME_END:
      return std::make_shared<GameEndKelsa>();
    default:
      return nullptr;
  }
}

bool AbstractLocalKelsa::TakeDebugDice(LocalGameState& game, const WsGameMessage<>& packet) {
  auto* dice = dynamic_cast<const DebugDicePacket*>(&packet);
  LocalGamePlayer* player = game.GetCurrentActiveUser();
  if (!dice || !player) return false;
  player->DebugDiceValue = dice->MP.MCT;
  if (game.IsParchisiMode()) player->DoubleDebugDiceValue = {dice->MP.MCT, dice->MP.EMCT};
  return true;
}
