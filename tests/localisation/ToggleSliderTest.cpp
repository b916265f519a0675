#include "engine/Canvas.h"
#include "engine/Label.h"
#include "localisation/LanguageManager.h"
#include "localisation/ToggleSlider.h"
#include "support/Stage.h"

using namespace engine;

using ToggleSliderTest = Stage;

TEST_F(ToggleSliderTest, AToggleSliderShowsItsState) {
  LanguageManager::Instance();
  Ref<Entity> slider = Make(R"xml(<entity><Canvas/><include template="ui/ToggleSlider"/></entity>)xml")->Child(0);
  Frame();
  auto look = [&] { return slider->Get<Graphic>()->Shade(); };
  Ref<Entity> knob = slider->Find("Track/Knob");
  Ref<Label> word = knob->Find("Face/Word")->Get<Label>();
  const Color off = look();
  EXPECT_EQ(word->Text(), "Off");
  EXPECT_EQ(knob->LocalPosition().x, -56);

  Tap(slider);
  Step(0.3);
  EXPECT_EQ(word->Text(), "On");
  EXPECT_EQ(knob->LocalPosition().x, 56);
  EXPECT_FALSE(look() == off);

  slider->Get<ToggleSlider>()->SetIsOnWithoutNotify(false);
  EXPECT_EQ(word->Text(), "On");
  slider->Get<ToggleSlider>()->OnValuChanged(false);
  Step(0.3);
  EXPECT_EQ(word->Text(), "Off");
  EXPECT_EQ(look(), off);
}
