// A game against the servers in small, over real sockets.

#include "rules/RoomRules.h"
#include "service/Service.h"
#include "session/Table.h"
#include "support/Peers.h"

namespace {

class OnlineGame : public TableTest {
 protected:
  OnlineGame() : service(service::Service::Start(true)), tables(service->Tables()) {
    SessionQuestions& ask = AskSession();
    ask.isGameInitialized = [] { return Model() && Model()->IsInitialized(); };
    ask.currentLiveServerAddress = [](int count) { return Controller().GetCurrentLiveServerAddress(count); };
    UserModel& user = *UserController::GetCurrentUser();
    auto lock = service->Players().Lock();
    user.SetReceipt(service->Players().Make(user.Pid).NewReceipt());
    user.globalAddress = tables.Address();
    Controller().TryRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, kBet);
  }

  // While messages are on their way, game time stands still.
  bool Soon(const std::function<bool()>& isSo) { return peers::Until(*world, isSo); }
  // Strangers take their seats, and the countdown runs.
  void Begin() {
    ASSERT_TRUE(Soon([] { return Model() != nullptr; }));
    Step(2 * tables.StrangerAfter + tables.Countdown + 0.1);
    ASSERT_TRUE(Soon([] { return Model()->IsActive(); }));
  }
  std::shared_ptr<LocalRoom> Room() { return tables.RoomOf("me"); }
  std::string Server() { return Describe(*Room()); }
  bool Agree() { return Client() == Server(); }
  static bool IsMyTurnToRoll() {
    return Controller().IsMyTurn() && Model()->GetPlayerByIndex(Model()->CurrentIndex)->IsInDiceRoll();
  }

  void PlayUntil(const std::function<bool()>& isSo) {
    for (int step = 0; step < 2000 && !isSo(); ++step) {
      const int actions = tables.Actions;
      if (PlayOne()) ASSERT_TRUE(Soon([&] { return tables.Actions > actions; }));
      Step(0.25);
      ASSERT_TRUE(Soon([&] { return Agree(); })) << "client " << Client() << "server " << Server();
    }
    ASSERT_TRUE(isSo());
  }

  // Until it says that there is a pawn to choose. What else is lost the whole state makes up for.
  void LoseTheAnswerToARoll() {
    auto hasChoice = [&] {
      const LocalGameState& game = Room()->Game();
      return game.CurrentIndex == Model()->MyIndex() &&
             !RoomRules::GeneratePawnHighlightMetaNew(game, game.CurrentIndex).empty();
    };
    for (int roll = 0; roll < 100; ++roll) {
      PlayUntil(IsMyTurnToRoll);
      tables.AnswersToLose = 1;
      Controller().DoDiceRoll(Model()->MyIndex());
      ASSERT_TRUE(Soon([&] { return tables.AnswersToLose == 0; }));
      if (hasChoice()) return;
      const int actions = tables.Actions;
      Controller().SendReinitializeRequest();
      ASSERT_TRUE(Soon([&] { return tables.Actions > actions; }));
      ASSERT_TRUE(Soon([&] { return Agree(); })) << "client " << Client() << "server " << Server();
    }
    FAIL() << "no roll gave a choice";
  }

  static constexpr std::int64_t kBet = 500;
  engine::Ref<service::Service> service;
  service::Tables& tables;
};

}  // namespace

TEST_F(OnlineGame, GoesOnAfterItsConnectionWasLostInTheMiddleOfATurn) {
  Begin();
  LoseTheAnswerToARoll();
  ASSERT_TRUE(IsMyTurnToRoll());  // for all that he knows
  tables.CloseAll();
  ASSERT_TRUE(Soon([] { return !Controller().Connection().SessionId().starts_with("ws"); }));
  Step(3.1);
  ASSERT_TRUE(Soon([&] { return tables.Connections() == 2 && Agree() && !IsMyTurnToRoll(); }));
  EXPECT_FALSE(Controller().IsReconnecting());

  int turns = 0;
  PlayUntil([&, wasMine = true]() mutable {
    if (std::exchange(wasMine, Controller().IsMyTurn()) && !wasMine) ++turns;
    return turns == 5;
  });
  EXPECT_EQ(tables.Connections(), 2);
}
