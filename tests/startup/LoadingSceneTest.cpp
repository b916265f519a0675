#include <gmock/gmock.h>

#include "engine/Label.h"
#include "startup/LoadingBar.h"
#include "support/Stage.h"

namespace {

class LoadingBarTest : public Stage {
 protected:
  LoadingBarTest() {
    bar = Make(R"xml(<entity name="Bar" rect="centre 100x10"><Slider/><LoadingBar loadingProgress="." percentage="T"/>
                       <entity name="T" rect="fill"><Label/></entity></entity>)xml")
              ->Get<LoadingBar>();
    Frame();
  }
  std::string Text() { return bar->entity().GetInChildren<engine::Label>()->Text(); }

  engine::Ref<LoadingBar> bar;
};

TEST_F(LoadingBarTest, ShowsWholePercentsAsTheyAreReached) {
  for (auto [value, text] : {std::pair(0.005f, "0%"), {0.999f, "99%"}, {1.0f, "100%"}}) {
    bar->SetValue(value);
    EXPECT_EQ(Text(), text);
  }
}

TEST_F(LoadingBarTest, RunsAfterItsTargetAndJumpsToTheEnd) {
  bar->TurnOnGO(true);
  bar->UpdateLoadingPercentage(0.5f);
  Step(0.5);
  EXPECT_NEAR(bar->Value(), 0.25f, 0.02f);
  Step(2);
  EXPECT_EQ(bar->Value(), 0.5f);
  bar->UpdateLoadingPercentage(0.4f);
  bar->UpdateLoadingPercentage(0.1f);
  EXPECT_EQ(bar->Value(), 1);
}

}  // namespace
