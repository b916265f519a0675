#include <boost/json/parse.hpp>

#include "Ratio.h"
#include "engine/Json.h"

namespace {

struct Pawn {
  int pawnId = 0, position = 0;
  bool isHome = false;
  std::vector<int> path;
  FIELDS(pawnId, position, isHome, path)
};

struct Player {
  std::string id, name, avatar;
  std::int64_t coins = 0;
  int seat = 0, level = 0;
  double winRate = 0;
  std::vector<Pawn> pawns;
  FIELDS(id, name, avatar, coins, seat, level, winRate, pawns)
};

struct Room {
  std::string id, state;
  int turn = 0;
  std::int64_t startedAt = 0;
  std::vector<Player> players;
  FIELDS(id, state, turn, startedAt, players)
};

// The state of a room with four players.
std::string RoomText() {
  Room room{"room-5512", "PLAYING", 2, 1700000000123, {}};
  for (int seat = 0; seat < 4; ++seat) {
    Player player{fmt::format("player-{}", 7001 + seat), "Some Body", "avatars/owl", 125000, seat, 17, 0.375, {}};
    for (int pawn = 0; pawn < 4; ++pawn) player.pawns.push_back({pawn, 13 * seat + pawn, false, {1, 14, 27, 40}});
    room.players.push_back(player);
  }
  return engine::ToJson(room);
}

void RecordStraightFromText(benchmark::State& state) {
  const std::string text = RoomText();
  auto often = [](auto read) {
    return [read] {
      for (int i = 0; i < 2000; ++i) read();
    };
  };
  MeasureRatio(state, 1, often([&text] {
                 Room room;
                 engine::FromJson(room, text);
                 benchmark::DoNotOptimize(room);
               }),
               often([&text] {
                 boost::json::value tree = boost::json::parse(text);
                 benchmark::DoNotOptimize(tree);
               }));
}
BENCHMARK(RecordStraightFromText);

}  // namespace
