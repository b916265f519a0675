#include "session/OnlineServer.h"

namespace {

class OnlineGame : public TableTest {
 protected:
  OnlineGame() : server(engine::Entity::Create("server")->Add<OnlineServer>()) {
    SessionQuestions& ask = AskSession();
    ask.isGameInitialized = [] { return Model() && Model()->IsInitialized(); };
    ask.currentLiveServerAddress = [](int count) { return Controller().GetCurrentLiveServerAddress(count); };
    UserModel& user = *UserController::GetCurrentUser();
    user.SetReceipt("welcome");
    user.globalAddress = server->Address();
    Controller().TryRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, 100);
  }

  // While messages are on their way, game time stands still.
  bool Soon(const std::function<bool()>& isSo) { return peers::Until(*world, isSo); }
  static bool Agree() { return Client() == Server(); }
  static bool IsMyTurnToRoll() {
    return Controller().IsMyTurn() && Model()->GetPlayerByIndex(Model()->CurrentIndex)->IsInDiceRoll();
  }

  void PlayUntil(const std::function<bool()>& isSo) {
    for (int step = 0; step < 2000 && !isSo(); ++step) {
      const int actions = server->Actions;
      if (PlayOne()) ASSERT_TRUE(Soon([&] { return server->Actions > actions; }));
      Step(0.25);
      ASSERT_TRUE(Soon(Agree)) << "client " << Client() << "server " << Server();
    }
    ASSERT_TRUE(isSo());
  }

  // Until it says that there is a pawn to choose. What else is lost the whole state makes up for.
  void LoseTheAnswerToARoll() {
    auto hasChoice = [] {
      const LocalGameState& game = Room()->Game();
      return game.CurrentIndex == Model()->MyIndex() &&
             !RoomRules::GeneratePawnHighlightMetaNew(game, game.CurrentIndex).empty();
    };
    for (int roll = 0; roll < 100; ++roll) {
      PlayUntil(IsMyTurnToRoll);
      server->AnswersToLose = 1;
      Controller().DoDiceRoll(Model()->MyIndex());
      ASSERT_TRUE(Soon([&] { return server->AnswersToLose == 0; }));
      if (hasChoice()) return;
      Controller().SendReinitializeRequest();
      ASSERT_TRUE(Soon(Agree)) << "client " << Client() << "server " << Server();
    }
    FAIL() << "no roll gave a choice";
  }

  engine::Ref<OnlineServer> server;
};

}  // namespace

TEST_F(OnlineGame, GoesOnAfterItsConnectionWasLostInTheMiddleOfATurn) {
  ASSERT_TRUE(Soon([] { return Model() && Model()->IsActive(); }));
  LoseTheAnswerToARoll();
  ASSERT_TRUE(IsMyTurnToRoll());  // for all that he knows
  server->CloseConnection();
  ASSERT_TRUE(Soon([] { return !Controller().Connection().SessionId().starts_with("ws"); }));
  Step(3.1);
  ASSERT_TRUE(Soon([&] { return server->Connections() == 2 && Agree() && !IsMyTurnToRoll(); }));
  EXPECT_FALSE(Controller().IsReconnecting());

  int turns = 0;
  PlayUntil([&, wasMine = true]() mutable {
    if (std::exchange(wasMine, Controller().IsMyTurn()) && !wasMine) ++turns;
    return turns == 5;
  });
  EXPECT_EQ(server->Connections(), 2);
}
