#include "session/HackController.h"

#include "rules/LocalGameServer.h"
#include "rules/LocalRoom.h"
#include "rules/RoomRules.h"
#include "session/GameController.h"

std::map<int, std::vector<CellIdentifier>> HackController::GetPowerupHelpQuery() {
  const GameController& session = GameController::Instance();
  const auto room = LocalGameServer::Instance().GetRoomFromSessionId(session.GetSessionId());
  if (!room) return {};
  const auto cells = RoomRules::ProcessMoveQueryPacket(room->Game(), session.MyIndex(), {1, 2, 3, 4, 5, 6});
  return {cells.begin(), cells.end()};
}
