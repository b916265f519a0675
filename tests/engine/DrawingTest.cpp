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
#include "engine/Camera.h"
namespace {
TEST_F(DrawingTest, Scene) {
  Assets::Provide("t/die.svg", R"xml(<svg width="300" height="200"><rect width="300" height="200" fill="#FFF9EE"/>
  <g fill="#2A2550"><circle cx="50" cy="50" r="12"/><circle cx="130" cy="30" r="10"/><circle cx="170" cy="70" r="10"/>
  <circle cx="230" cy="30" r="10"/><circle cx="250" cy="50" r="10"/><circle cx="270" cy="70" r="10"/></g></svg>)xml");
  Assets::Provide("t/die.obj", R"(
v -1 -1 1
v 1 -1 1
v 1 1 1
v -1 1 1
v -1 -1 -1
v 1 -1 -1
v 1 1 -1
v -1 1 -1
vt 0 0.5
vt 0.3333 0.5
vt 0.3333 1
vt 0 1
vt 0.6667 0.5
vt 0.6667 1
vt 1 0.5
vt 1 1
f 1/1 2/2 3/3 4/4
f 6/1 5/2 8/3 7/4
f 4/2 3/5 7/6 8/3
f 2/5 6/7 7/8 3/6
f 5/1 1/2 4/3 8/4
f 5/1 6/2 2/3 1/4
)");
  Make(R"xml(<entity rect="fill"><Canvas/>
    <entity rect="fill"><Image sprite="ui/ground" aspect="cover"/></entity>
    <entity rect="centre 1000x760"><Image sprite="ui/panel" slice="80"/>
     <entity rect="top-left 300x100 50,-100"><Image tint="#F0524F"/></entity>
     <entity rect="bottom 300x100 0,100"><Image sprite="no/such"/></entity>
     <entity rect="left 200x200 40,0"><Image sprite="t/die" aspect="cover" corner="100"/></entity>
     <entity rect="centre 200x200 0,0"><Image tint="#3DBE6C" fillKind="clockwise" fill="0.4"/></entity>
     <entity rect="right 200x200 -40,0" angles="0,0,30"><Image sprite="ui/panel" slice="80" tint="#4A8CFF"/></entity>
    </entity>
    <entity position="-300,-700" angles="-30,35,10" scale="90"><MeshView mesh="t/die" sprite="t/die"/></entity>
    <entity position="250,-700"><Particles burst="60" life="2,3" speed="50,300" sizes="10;40" colours="#FFC73A; #FFC73A00"/></entity>
  </entity>)xml");
  Frame(60);
  renderer.WritePng("/tmp/drawing/scene.png");
}
}
