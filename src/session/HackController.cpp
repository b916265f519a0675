#include "session/HackController.h"

#include "rules/LocalGameServer.h"
#include "rules/LocalRoom.h"
#include "rules/RoomRules.h"
#include "session/GameController.h"

tsl::ordered_map<int, std::vector<CellIdentifier>> HackController::GetPowerupHelpQuery() const {
  const GameController& game = GameController::Instance();
  const auto room = LocalGameServer::Instance().GetRoomFromSessionId(game.GetSessionId());
  if (!room) return {};
  return RoomRules::ProcessMoveQueryPacket(room->Game(), game.MyIndex(), {1, 2, 3, 4, 5, 6});
}
