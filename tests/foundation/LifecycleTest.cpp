#include "engine/Assets.h"
#include "support/Stage.h"

namespace {

class LifecycleTest : public Stage {};

TEST_F(LifecycleTest, SplashSurvivesUntilSecondSceneInBuildListLoads) {
  using engine::LoadMode;
  for (const char* name : {"Start", "Lobby", "Game"})
    engine::Assets::Provide(fmt::format("scenes/{}.xml", name), "<scene/>");
  engine::Scenes::SetBuild({"Start", "Lobby", "Game"});
  engine::Ref<engine::Entity> splash = Make("<entity><DontDestroy/><DestroyOnUnload/></entity>");
  Frame();
  engine::Scenes::Load("Game", LoadMode::Single);
  Frame();
  EXPECT_TRUE(splash);
  engine::Scenes::Load("Lobby");
  Frame();
  EXPECT_FALSE(splash);
}

}  // namespace
