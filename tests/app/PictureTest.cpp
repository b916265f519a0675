// Only what has changed since the frame before is drawn; nobody must see that.

#include "app/Preview.h"
#include "app/Wiring.h"
#include "engine/Renderer.h"
#include "startup/SceneController.h"
#include "support/Stage.h"

using PictureTest = Stage;

TEST_F(PictureTest, ATableDrawnByItsChangesLooksAsIfDrawnWhole) {
  engine::Renderer& renderer = engine::Renderer::Install(*world, {.pixels = {180, 320}});
  JoinStoreys();
  SceneController& scenes = SceneController::Instance();
  scenes.OnLobbySceneLoaded.Add(&scenes, [](auto&) { StartTable(RuleType::PARCHEESI, 4); });
  engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
  for (int frame = 0; frame < 1000; ++frame) {
    Frame();
    renderer.DrawFrame();
    if (frame % 25) continue;
    renderer.DrawFrame();  // what moves gets its final letters and pictures when it is drawn at the same place again
    const engine::Picture byChanges = renderer.Read();
    renderer.ForgetFrame();
    ASSERT_EQ(byChanges.pixels, renderer.Read().pixels) << "in frame " << frame;
  }
}
