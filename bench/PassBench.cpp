#include "Notes.h"
#include "PlayersApp.h"
#include "Ratio.h"
#include "engine/ScrollView.h"
#include "foundation/DaruCache.h"
#include "lobby/PopupComponent.h"
#include "pass/VorlPassEventPopup.h"

using namespace engine;

namespace {

// All tiers of the season pass go by under a finger, over the bare drawing of as many frames.
void SeasonPassThatIsScrolled(benchmark::State& state) {
  PlayersApp app;
  DaruCache::SetVorlPassFirstVist(true);
  const Ref<Entity> canvas = Template::Read("bench", R"(<entity rect="fill"><Canvas/></entity>)").Make();
  const Ref<Entity> pass = Template::Find("Popups/Lobby/vorlpass/VorlPassPopup").Make(canvas);
  pass->Get<PopupComponent>()->isActive = true;
  pass->Get<VorlPassEventPopup>()->OnPopupEnable();
  ScrollView& view = *pass->GetInChildren<ScrollView>();
  app.world.Step(2);

  Notes notes(PlayersApp::kPixels, PlayersApp::kScale);
  notes.TakeAll(*canvas);

  constexpr int kFrames = 24;
  float place = 0.95f;
  for (float one = place; one > 0.1f; one -= 0.01f) {  // makes the pictures
    view.SetVerticalNormalizedPosition(one);
    app.world.Frame();
    app.renderer.DrawFrame();
  }
  MeasureRatio(
      state, 1.3,
      [&] {
        for (int i = 0; i < kFrames; ++i) {
          place = place < 0.1f ? 0.95f : place - 0.003f;
          view.SetVerticalNormalizedPosition(place);
          app.world.Frame();
          app.renderer.DrawFrame();
        }
      },
      [&] {
        for (int i = 0; i < kFrames; ++i) notes.Draw();
      });
}
BENCHMARK(SeasonPassThatIsScrolled);

}  // namespace
