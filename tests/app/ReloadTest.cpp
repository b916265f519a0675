// The game is loaded anew, wherever the player is.

#include "app/Wiring.h"
#include "foundation/SoundManager.h"
#include "session/GameController.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "support/Stage.h"

namespace {

class ReloadTest : public Stage {
 protected:
  ReloadTest() {
    JoinStoreys();
    SetNetwork(false);
    for (const char* channel : {SOUNDPOOL::COMMON, SOUNDPOOL::GAME})  // which stay once they are made
      SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, channel);
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
  }
};

TEST_F(ReloadTest, EachReloadFromTheTableLeadsBackToTheLobbyAndLeavesNothingBehind) {
  int objects = 0, routines = 0;
  for (int round = 0; round < 6; ++round) {
    Step(3);
    ASSERT_TRUE(SceneController::Instance().IsLobbyLoaded()) << round;
    if (round == 1) {  // by then all that is made once is there
      objects = world->LiveObjects();
      routines = world->RunningRoutines();
    }
    if (round > 1) {
      EXPECT_EQ(world->LiveObjects(), objects);
      EXPECT_LE(world->RunningRoutines(), routines + 1);  // a sound may still fade
    }
    GameController::Instance().TryLocalRoomJoin(RuleType::PARCHEESI, GameType::TYPE_1v1, 1, 1);
    Step(6);
    ASSERT_TRUE(GameController::Instance().Game());
    LoginController::Instance().ReloadGame();
    EXPECT_FALSE(GameController::Instance().Game());
  }
}

}  // namespace
