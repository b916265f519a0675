// Somebody who only has a finger plays whole games in the app.

#include "app/Wiring.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/DaruCell.h"
#include "board/Dice.h"
#include "board/Pawn.h"
#include "board/PawnManager.h"
#include "board/PlayerComponent.h"
#include "engine/Camera.h"
#include "session/GameController.h"
#include "startup/SceneController.h"
#include "support/Stage.h"

namespace {

struct Kind {
  RuleType rule;
  int players;
};

class PlayTest : public Stage, public testing::WithParamInterface<Kind> {
 protected:
  PlayTest() {
    JoinStoreys();
    SceneController& scenes = SceneController::Instance();
    scenes.OnLobbySceneLoaded.Add(&scenes, [](const engine::Scene&) {
      const auto [rule, players] = GetParam();
      const GameType type = players == 2 ? GameType::TYPE_1v1 : GameType::TYPE_4p;
      GameController::Instance().TryLocalRoomJoin(rule, type, 1, players - 1);
    });
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
  }

  static GameController& Session() { return GameController::Instance(); }
  static const Game& Model() { return *Session().Game(); }

  void TapAt(engine::Vec2 at) {
    Press(at + engine::Vec2{2, 1});
    Release(at + engine::Vec2{2, 1});
  }

  // What a player would tap now: his dice, a bubble that is open, or a pawn that glows.
  void PlayOn() {
    if (!Session().IsMyTurn()) return;
    for (const auto& die : board->GetPlayerComponent(Session().MyIndex())->Dices())
      if (die->IsRollEnabled()) return Tap(die->entity());
    for (const auto& pawn : board->pawnManager->GetAllPawns()) {
      if (!pawn->IsHighlighting()) continue;
      for (const char* bubble : {"Choice/Parent/1", "Single/Parent/1"})
        if (auto open = pawn->entity().Find(bubble); open && open->IsActiveInScene()) return Tap(open);
    }
    for (const auto& pawn : board->pawnManager->GetAllPawns())
      if (pawn->IsHighlighting()) return TapAt(engine::Camera::Main()->ToScreen(pawn->entity().Position()));
  }

  // Each pawn of the model is on the board once, where the model has it.
  void ExpectViewsToAgree() {
    for (const auto& player : Model().SeatedPlayers())
      for (int pawn = 0; pawn < 4; ++pawn) {
        const auto view = board->pawnManager->GetPawnById(player->Index, pawn);
        ASSERT_TRUE(view) << player->Index << ' ' << pawn;
        EXPECT_EQ(view->GetLocalCellIndex(), player->GetCellIndex(pawn)) << player->Index << ' ' << pawn;
      }
  }

  engine::Ref<Board> board;
};

}  // namespace

TEST_P(PlayTest, AFingerPlaysAGameToItsResult) {
  Step(3);
  ASSERT_TRUE(Session().Game());
  board = engine::FindObject<Board>();
  ASSERT_TRUE(board);
  int turn = -1, turns = 0;
  for (int step = 0; step < 60'000 && !Model().IsGameOver; ++step) {
    PlayOn();
    Step(0.25);
    if (Model().CurrentIndex != turn) {
      turn = Model().CurrentIndex;
      ++turns;
    }
  }
  EXPECT_TRUE(Model().IsGameOver) << turns;
  Step(10);
  ExpectViewsToAgree();
}

INSTANTIATE_TEST_SUITE_P(App, PlayTest,
                         testing::Values(Kind{RuleType::PARCHEESI, 2}, Kind{RuleType::PARCHISI_RUSH, 4},
                                         Kind{RuleType::PARCHISI_SPANISH, 3}));
