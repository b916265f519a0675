#include <gmock/gmock.h>

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "app/Wiring.h"
#include "engine/Label.h"
#include "lobby/LobbyComponentHolder.h"
#include "sdk/StatsController.h"
#include "startup/SceneController.h"
#include "support/Stage.h"

namespace {

class WiringTest : public Stage {
 protected:
  WiringTest() {
    JoinStoreys();
    SetNetwork(false);
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
  }
};

TEST_F(WiringTest, TheAppStartsInTheLobbyWhereStepsFindTheirHolder) {
  Step(2);
  const engine::Scene* lobby = engine::Scenes::Find("LobbyScene");
  ASSERT_TRUE(lobby);
  EXPECT_EQ(lobby->index, 2);
  EXPECT_EQ(engine::FindEntity("Computer")->GetInChildren<engine::Label>()->Text(), "Computer");

  bool isFound = false;
  auto look = [&isFound](LobbyComponentHolder& holder) { isFound = bool(holder.GetLobbyComponent()); };
  ActionController::Instance().RunAction(AtOnce("Look", look));
  EXPECT_TRUE(isFound);

  // The old lobby is still there when the new one's holder is looked for.
  isFound = false;
  SceneController::Instance().loadLobbyScene(true);
  Frame(2);
  ActionController::Instance().RunAction(AtOnce("Look", look));
  EXPECT_TRUE(isFound);
}

TEST_F(WiringTest, TheStartIsToldToTelemetry) {
  Step(2);
  std::vector<std::string> opens;
  for (const StatsOpen& one : StatsController::GetSharedController().Opens()) opens.push_back(one.eevent);
  EXPECT_THAT(opens, testing::IsSupersetOf({"open", "dc2_1_nf", "fc2_44_nf"}));
}

}  // namespace
