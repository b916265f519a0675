// Who leaves a team game leaves his partner alone, who may have a stranger play on for him.

#include "rules/LocalAIManager.h"
#include "rules/LocalGameplayMessenger.h"
#include "rules/LocalRoom.h"
#include "service/Tables.h"

namespace service {

void Tables::OfferToReplace(const Message& message) {
  constexpr int kPatience = 10'000;  // ms
  const auto& [visit, who, room, table, kind, params] = message;
  const std::string leaver = Text(params, "UI");
  const LocalGamePlayer *player = room.Game().GetPlayerById(visit.pid), *left = room.Game().GetPlayerById(leaver);
  if (!room.IsActive() || !room.Game().IsTeamGame() || !player || !left || player->TeamId != left->TeamId) return;
  table.gone = leaver;
  Tell(visit, "RWB", {{"UI", visit.pid}, {"RBT", kPatience}});
}

void Tables::Replace(Visit& visit, LocalRoom& room) {
  Table& table = *TableOf(room);
  LocalGameState& game = room.Game();
  const std::string leaver = std::exchange(table.gone, "");
  const LocalGamePlayer *partner = game.GetPlayerById(visit.pid), *left = game.GetPlayerById(leaver);
  if (!room.IsActive() || !partner || !left) return;

  const Person person = AnyOf(players_->Strangers(), room);
  const std::string id = room.AIManager().AddBot(room).Pid();
  table.strangers[id] = person;
  table.names[id] = person.pid;
  const auto stranger = std::make_shared<LocalGamePlayer>(*left);  // with his pawns, as they stand
  stranger->SetPid(id);
  stranger->Index = table.seats[id] = (partner->Index + 2) % 4;
  stranger->ActivatePlayer();
  room.RemoveUserFromTeam(*left);
  room.ReplaceUser(stranger);
  std::erase_if(game.RankVector, [&](const PlayerEndMeta& one) { return one.UserId == leaver; });
  LocalGameplayMessenger(server_).SendRoomJoinAck(room, *stranger);  // so he knows his seat

  table.replaced = {{"prevPid", leaver}, {"newId", id}};
  for (auto& [pid, other] : visits_)
    if (RoomOf(other).get() == &room) SendState(other, room, "RIA");
  table.replaced.clear();
}

}  // namespace service
