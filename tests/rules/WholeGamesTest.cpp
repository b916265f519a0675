#include "foundation/Questions.h"
#include "protocol/SessionQuestions.h"
#include "rules/LocalGameServer.h"
#include "rules/Rules.h"
#include "rules/SelfPlay.h"
#include "support/Stage.h"

namespace {

class WholeGames : public Stage {
 protected:
  static engine::WorldOptions LongFrames() {
    engine::WorldOptions options = Options();
    options.frameMicros = 500'000;
    return options;
  }
  WholeGames() : Stage(LongFrames()) {
    AskSession().offlineServer = [] { return &LocalGameServer::Instance(); };
    Ask().gameRule = [](RuleType rule) { return &Rule(rule); };
  }
};

}  // namespace

TEST_F(WholeGames, EndWithAWinner) {
  struct {
    RuleType rule;
    int players;
    bool inTeams;
    int games;
  } const kKinds[] = {
      {RuleType::PARCHEESI, 2, false, 20},        {RuleType::PARCHEESI, 3, false, 4},
      {RuleType::PARCHEESI, 4, false, 3},         {RuleType::PARCHEESI, 4, true, 3},
      {RuleType::PARCHISI_RUSH, 2, false, 12},    {RuleType::PARCHISI_RUSH, 3, false, 12},
      {RuleType::PARCHISI_RUSH, 4, false, 12},    {RuleType::PARCHISI_RUSH, 4, true, 12},
      {RuleType::PARCHISI_SPANISH, 2, false, 20}, {RuleType::PARCHISI_SPANISH, 3, false, 2},
      {RuleType::PARCHISI_SPANISH, 4, false, 2},  {RuleType::PARCHISI_SPANISH, 4, true, 2},
  };
  for (const auto& kind : kKinds)
    for (int i = 0; i < kind.games; ++i) {
      SelfPlayGame game{.Rule = kind.rule, .Players = kind.players, .InTeams = kind.inTeams};
      PlayByItself(game);
      ASSERT_EQ(game.Fault, "") << "rule " << static_cast<int>(kind.rule) << ", " << kind.players
                                << " players: " << game.LastMessages.back();
      EXPECT_NE(game.Winner, "");
    }
  EXPECT_EQ(LocalGameServer::Instance().RoomCount(), 0);
}
