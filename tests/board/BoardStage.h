#pragma once
// The game scene with a table that the test sets.

#include "actions/ActionController.h"
#include "actions/TableSteps.h"
#include "board/Board.h"
#include "board/BoardQuestions.h"
#include "board/ComponentHolder.h"
#include "board/DaruBase.h"
#include "board/DaruCell.h"
#include "foundation/Questions.h"
#include "rules/BoardGeometry.h"
#include "rules/Rules.h"
#include "session/GamePlayer.h"
#include "support/Stage.h"

class BoardStage : public Stage {
 protected:
  // The scene, with the board laid out for a local player of that index.
  void Lay(RuleType ruleType, int localIndex = 0) {
    rule = ruleType;
    myIndex = localIndex;
    Ask().ruleType = [this] { return rule; };
    Ask().gameRule = [](RuleType type) { return &Rule(type); };
    BoardQuestions& game = AskGame();
    game.hasGame = [] { return true; };
    game.isOffline = game.isComputerMode = [] { return true; };
    game.gameType = [this] { return gameType; };
    game.myIndex = game.indexShift = [this] { return myIndex; };
    game.boardId = [this] { return theme; };
    game.safeLocations = [this] {
      const BoardGeometry geometry = Geometry();
      std::vector<int> cells = geometry.SafeIndexes();
      for (int player = 0; player < 4; ++player) cells.push_back(geometry.GetStartPositionForIndex(player));
      return cells;
    };
    game.seatedPlayers = [this] {
      std::vector<const GamePlayer*> all;
      for (const GamePlayer& one : players) all.push_back(&one);
      return all;
    };
    game.currentIndex = [this] { return currentIndex; };
    geometry = Geometry();
    game.table = [this] {
      Table table{.Board = geometry, .IsTeamGame = gameType == GameType::TYPE_2v2};
      for (const GamePlayer& one : players) table.Players[table.Count++] = &one;
      return table;
    };
    engine::Scenes::Load("Game", engine::LoadMode::Single);
    Frame();
    board = engine::FindObject<Board>();
    board->InitializeBoard(ActionInitializeBoardSource::BOARD_SELF);
    Frame();
  }
  // What steps need besides.
  void LetStepsRun() {
    engine::The<SceneHolders>().game = [](const engine::Scene& scene) {
      return scene.roots.front()->GetInChildren<ComponentHolder>();
    };
    ActionController::Instance().InitializeComponentHolder();
  }
  static void Run(const ActionPtr& action) { ActionController::Instance().RunAction(action); }
  BoardGeometry Geometry() const { return BoardGeometry(Rule(rule)); }
  void Sit(int index) {
    players.emplace_back().Index = index;
    players.back().Pid = fmt::format("p{}", index);
  }
  void Sit(int index, std::array<int, 4> cells) {  // with his pawns there
    Sit(index);
    players.back().State = UserGameState::ACTIVE;
    for (int pawn = 0; pawn < 4; ++pawn) players.back().UpdatePawnPostion(pawn, cells[pawn]);
  }
  DaruCell& Cell(int index) const { return *board->GetBoardCell(index, 0, 0); }

  RuleType rule = RuleType::PARCHEESI;
  GameType gameType = GameType::TYPE_4p;
  int myIndex = 0, currentIndex = 0;  // the player on turn
  std::string theme = "default";
  std::deque<GamePlayer> players;
  BoardGeometry geometry;
  engine::Ref<Board> board;
};
