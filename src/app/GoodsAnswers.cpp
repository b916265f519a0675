// What the table, its result and the popups ask of the store, chests and collections.

#include "actions/ActionController.h"
#include "app/GameAnswers.h"
#include "chests/ChestController.h"
#include "chests/InventoryController.h"
#include "foundation/Constants.h"
#include "lobby/PopupController.h"
#include "session/FeatureQuestions.h"
#include "session/ResultQuestions.h"
#include "store/StoreController.h"
#include "store/StorePurchase.h"
#include "store/StoreSteps.h"

namespace {

ChestController& Chests() { return ChestController::Instance(); }

}  // namespace

void AnswerForGoods() {
  FeatureQuestions& ask = AskFeatures();
  ask.chestSlotStatus = [] { return Chests().GetChestSlotStatusCode(); };
  ask.addToChestSlot = [](const WinMeta& meta, const std::string& chestId) {
    Chests().AddToChestSlot(meta.ChestSlotIndex, chestId, meta.ChestType, meta.ChestObj);
  };
  ask.addToInventory = [](const std::string& type, const std::string& id) {
    InventoryController::Instance().AddAssetsToInventory(type, id);
  };
  ask.equip = [](const std::string& type, const std::string& id) {
    InventoryController::Instance().UpdateEquippedItem(type, id);
  };
  ask.openStore = [](const std::string& currency) { Run(ActionShowStore::Create(currency)); };
  ask.showInsufficientFunds = [](std::int64_t price) {
    Run(ActionShowInsufficientFundsPopup::Create(CURRENCY_TYPE::COINS, price, true));
  };

  AskResults().isChestFeaturePresent = [] { return Chests().IsChestFeaturePresent(); };
  AskResults().onChestShown = [](const std::string& chestType) {
    if (Chests().IsChestFTUEEnabled && Chests().GetFtueState() == ChestFtueState::NONE &&
        Chest{.chestType = chestType}.Is(CHEST_TYPE::STARTER_CHEST))
      Chests().MoveFTUEState(ChestFtueState::RESULT_SCREEN_FIRST_TIME);
  };

  engine::The<PopupQuestions>().updateChestSlots = [] { Chests().OnSlotsChanged.Raise(); };
  engine::The<PopupQuestions>().isChestTutorialOn = [] { return Chests().IsFTUEOn() || Chests().IsFragmentFTUEOn(); };
}
