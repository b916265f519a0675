#include <boost/json.hpp>

#include "Ratio.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "foundation/Questions.h"
#include "protocol/OutgoingMessages.h"
#include "protocol/SessionQuestions.h"
#include "rules/LocalGameServer.h"
#include "rules/LocalRoom.h"
#include "rules/RoomRules.h"
#include "rules/Rules.h"

namespace {

using Texts = std::vector<std::string>;

// One local player, who looks at the table instead of reading what he is told, against three computer players.
void Play(std::uint64_t seed, Texts* texts = nullptr) {
  engine::Random::Seed(seed);
  LocalGameServer& server = LocalGameServer::Instance();
  const engine::Ref<OfflineConnection> connection = OfflineConnection::Create("bench");
  connection->SetAllowMultiThreading(false);
  bool isOver = false;
  connection->OnMessage({connection.Get(), [&](Connection&, const std::string& text) {
                           isOver |= text.starts_with(R"({"MI":"GE")");
                           if (texts) texts->push_back(text);
                         }});
  server.OnConnectionCreated(*connection);
  auto say = [&](const WsGameMessage<>& message) {
    const std::string text = message.ToText();
    server.OnMessage(*connection, text);
    if (texts) texts->push_back(text);
  };

  RoomJoinPacket join;
  join.MP.UI = join.MP.FN = "me";
  join.MP.MID = static_cast<int>(RuleType::PARCHEESI);
  join.MP.GID = static_cast<int>(GameType::TYPE_4p);
  say(join);
  say(GameStartActionPacket(false, 3));
  const std::shared_ptr<LocalRoom> room = server.GetRoomFromSessionId("bench");
  const LocalGameState& game = room->Game();
  const int seat = game.GetPlayerById("me")->Index;
  while (!isOver) {
    engine::World::Current().Frame();
    if (game.CurrentIndex != seat) continue;
    if (game.GameStateEnum == GameStateEnum::WAITING_FOR_ROLL_ACTION)
      say(DiceRollActionPacket(seat, "0"));
    else if (auto move = RoomRules::ChooseMove(game, seat))
      say(PawnMoveActionPacket(move->Index, move->PawnId, move->MoveIndex));
  }
  server.CloseConnection(*connection);
  engine::Destroy(connection->entity());
  engine::World::Current().Frame();
}

void AGameOfFourInTheAppsOwnServer(benchmark::State& state) {
  constexpr std::uint64_t kGames = 5;
  engine::World world({.frameMicros = 500'000});
  engine::Log::SetPrinted(engine::Log::Level::Error);
  Ask().gameRule = [](RuleType rule) { return &Rule(rule); };
  AskSession().offlineServer = [] { return &LocalGameServer::Instance(); };
  Texts texts;
  for (std::uint64_t seed = 1; seed <= kGames; ++seed) Play(seed, &texts);
  MeasureRatio(
      state, 3,
      [] {
        for (std::uint64_t seed = 1; seed <= kGames; ++seed) Play(seed);
      },
      [&texts] {
        for (const std::string& text : texts)
          benchmark::DoNotOptimize(boost::json::serialize(boost::json::parse(text)));
      });
}
BENCHMARK(AGameOfFourInTheAppsOwnServer)->Unit(benchmark::kMillisecond);

}  // namespace
