#include <gmock/gmock.h>

#include "engine/Assets.h"
#include "engine/Image.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "support/Stage.h"

using namespace engine;

namespace {

class DrawingTest : public Stage {
 protected:
  DrawingTest() : renderer(Renderer::Install(*world, {.pixels = {640, 1138}})) {}
  ~DrawingTest() override { Sprite::ForgetAll(); }

  Renderer& renderer;
};

TEST_F(DrawingTest, AMissingPictureIsAMarkedBox) {
  Make(
      R"xml(<entity rect="fill"><Canvas/><entity rect="bottom-left 200x200"><Image sprite="no/such"/></entity></entity>)xml");
  Frame();
  Picture picture = renderer.Read();
  EXPECT_GT(picture.At(2, picture.height - 3)[0], 200);
  EXPECT_EQ(picture.At(200, picture.height - 3)[0], 0);
}

}  // namespace
