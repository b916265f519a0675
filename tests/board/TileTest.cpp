#include <gmock/gmock.h>

#include "BoardStage.h"
#include "actions/EffectSteps.h"
#include "actions/HighlightSteps.h"

namespace {

class TileTest : public BoardStage {
 protected:
  void SetUp() override {
    Lay(RuleType::PARCHEESI);
    LetStepsRun();
    AskGame().powerupHelp = [this] { return help; };
    AskGame().markCell = [this](const CellIdentifier& cell) { marked.push_back(cell); };
    AskGame().takeMarkedCells = [this] { return std::exchange(marked, {}); };
  }

  // A pulsing copy beside the cell.
  bool IsMarked(int cell) const {
    const engine::Ref<engine::Entity> tile = Cell(cell).entity();
    for (const engine::Ref<engine::Entity>& one : tile->Parent()->Children())
      if (one != tile && one->Name() == tile->Name() && one->LocalPosition() == tile->LocalPosition()) return true;
    return false;
  }
  std::vector<int> MarkedCells() const {
    std::vector<int> all;
    for (int cell = 0; cell < 96; ++cell)
      if (IsMarked(cell)) all.push_back(cell);
    return all;
  }

  std::map<int, std::vector<CellIdentifier>> help;
  std::vector<CellIdentifier> marked;
};

TEST_F(TileTest, MarksWhatTheChosenValuesReachUntilAllMarksAreRemoved) {
  help = {{1, {{0, 8}, {0, -999}, {0, -1}}}, {2, {{0, 9}}}, {3, {{0, 10}, {0, 8}}}, {4, {{0, -999}}}};
  Run(ActionTileHighlight::Create({4}));
  EXPECT_TRUE(marked.empty());

  Run(ActionTileHighlight::Create({3, 1}));
  EXPECT_THAT(marked, testing::ElementsAre(CellIdentifier{0, 8}, CellIdentifier{0, 10}, CellIdentifier{0, 8}));
  EXPECT_THAT(MarkedCells(), testing::ElementsAre(8, 10));
  Run(ActionTileHighlight::Create({2}));
  EXPECT_THAT(MarkedCells(), testing::ElementsAre(8, 9, 10));

  Run(ActionStopTileHighlight::Create());
  EXPECT_TRUE(marked.empty());
  EXPECT_TRUE(MarkedCells().empty());
}

TEST_F(TileTest, ForgetsTheMarksOfABoardThatHasGone) {
  marked = {{0, 8}};
  engine::Scenes::Load("QuitScene", engine::LoadMode::Single);
  Frame(2);
  Run(ActionStopTileHighlight::Create());
  EXPECT_TRUE(marked.empty());
}

TEST_F(TileTest, ALightRunsAlongTheLaneAndEndsAtHome) {
  std::vector<engine::Ref<DaruCell>> lane(board->RearrangedTiles().begin() + 68, board->RearrangedTiles().begin() + 72);
  auto isLit = [](const engine::Ref<DaruCell>& cell) { return bool(cell->entity().Find("Glow")); };
  Run(ActionHomeLaneTileGlow::Create(lane, 0));
  EXPECT_FALSE(ActionController::Instance().HasRunningQueuedAction());  // the pawn need not wait for it
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(isLit(lane[i])) << i;
    EXPECT_FALSE(isLit(lane[i + 1])) << i;
    Step(0.11);
  }
  EXPECT_FALSE(isLit(lane[3]));
  EXPECT_TRUE(isLit(board->Components()->HomeTiles[0]));
  Step(0.25);
  EXPECT_FALSE(engine::FindEntity("Glow"));
}

}  // namespace
