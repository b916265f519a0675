// Dice land at each of its moments.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "chests/InventoryController.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "foundation/DaruCache.h"
#include "lobby/PopupSteps.h"
#include "minigames/DiceLandController.h"

namespace {

DiceLandController& Land() { return DiceLandController::Instance(); }

void Open(int popup) {
  const double end = engine::Time::Now() + 20;  // by which its looks are there
  Land().Start(Land().LoadThemeAssets());
  while (!Land().diceLandAssetConfig && engine::Time::Now() < end) engine::World::Current().Step(0.1);
  Run(ActionShowPopup::Create(popup));
}

const Example kAll[] = {
    {"DiceLandLobbyPopup", [] { Open(POPUPS.DICE_LAND_POPUP); }, 2},
    {"DiceLandLobbyPopup-done",  // the last piece of the melon dice
     [] {
       InventoryController::Instance().FragmentProgress["dice"]["11"] = 30;
       Land().CollectibleCompleted = Collectible{"11", InventoryCardType::DICE};
       Land().diceLandData->progress.currentMilestone = 4;
       Open(POPUPS.DICE_LAND_POPUP);
     },
     2.8},
    {"DiceLandLobbyPopup-next",
     [] {
       Land().diceLandData->progress = {2, 6, 2, 2};
       Open(POPUPS.DICE_LAND_POPUP);
     }},
};

}  // namespace
