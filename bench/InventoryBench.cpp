#include "Notes.h"
#include "PlayersApp.h"
#include "Ratio.h"
#include "chests/InventoryCard.h"
#include "chests/InventoryController.h"
#include "foundation/Quennet.h"

using namespace engine;

namespace {

constexpr int kThings = 500;

constexpr const char* kInventory = R"(
  <entity rect="fill"><Canvas/>
    <entity name="List" rect="fill 0,368,0,208"><Mask/>
      <Quennet content="Content" prefabSource="chests/InventoryCard"/>
      <entity name="Content" rect="top-wide 0x0"><GridLayout cell="376,566" spacing="28,34"/></entity>
    </entity>
  </entity>)";

// A row goes by under a finger, with all that comes into view, over the bare drawing of as many frames.
void RowOf500ThingsThatAreScrolled(benchmark::State& state) {
  PlayersApp app;
  const Ref<Entity> canvas = Template::Read("bench", kInventory).Make();
  Quennet& list = *canvas->GetInChildren<Quennet>();
  const std::vector<std::string> packs = InventoryController::Instance().GetOrders(InventoryCardType::DICE);
  list.totalCount = kThings;
  list.OnFill.Add(&list, [&packs](int index, const Ref<Entity>& cell) {
    cell->Get<InventoryCard>()->SetInfo(packs[static_cast<std::size_t>(index) % packs.size()], InventoryCardType::DICE);
  });
  list.RefillCells();
  app.world.Frame();

  Notes notes(PlayersApp::kPixels, PlayersApp::kScale);
  notes.TakeAll(*canvas);

  constexpr int kFrames = 24;
  constexpr float kSpeed = 1500;  // units a second
  bool isDown = true;
  const auto scroll = [&] {
    const float place = list.VerticalNormalizedPosition();
    if (isDown ? place > 0.9f : place < 0.1f) isDown = !isDown;
    list.SrollToCell(isDown ? kThings - 1 : 0, kSpeed);
    for (int i = 0; i < kFrames; ++i) {
      app.world.Frame();
      app.renderer.DrawFrame();
    }
  };
  for (int i = 0; i < 6; ++i) scroll();  // makes the pictures
  MeasureRatio(state, 1.3, scroll, [&] {
    for (int i = 0; i < kFrames; ++i) notes.Draw();
  });
}
BENCHMARK(RowOf500ThingsThatAreScrolled);

}  // namespace
