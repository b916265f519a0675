#include "Scrolling.h"
#include "inventory/InventoryCard.h"
#include "inventory/InventoryController.h"

using namespace engine;

namespace {

constexpr int kThings = 500;

constexpr const char* kInventory = R"(
  <entity rect="fill"><Canvas/>
    <entity name="List" rect="fill 0,368,0,208"><Mask/>
      <Quennet content="Content" prefabSource="inventory/InventoryCard"/>
      <entity name="Content" rect="top-wide 0x0"><GridLayout cell="376,566" spacing="28,34"/></entity>
    </entity>
  </entity>)";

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

  MeasureScrolling(state, app, *canvas, list);
}
BENCHMARK(RowOf500ThingsThatAreScrolled);

}  // namespace
