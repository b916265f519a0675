#include "rules/LocalSimulationHandler.h"

#include "protocol/OutgoingMessages.h"
#include "rules/LocalGameState.h"

bool LocalSimulationHandler::CanProcessPacket(const LocalGameState& game, const WsGameMessage<>& packet) {
  if (!simulating_) return false;
  blockPacketToClient_ = false;
  const bool hasDice = game.IsParchisiMode() ? !game.StoredDiceRollMeta.empty() : !game.StoredDiceRollMetaOld.empty();
  return hasDice || !dynamic_cast<const DiceRollActionPacket*>(&packet);
}
