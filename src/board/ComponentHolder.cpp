#include "board/ComponentHolder.h"

#include "board/Board.h"
#include "board/InGameHudComponent.h"
#include "board/PawnManager.h"
#include "board/PowerUpControllerNew.h"
#include "board/Timer.h"
#include "session/GameController.h"
#include "session/PreGameStartLayer2v2.h"
#include "tutorials/ChestFtue.h"
#include "tutorials/DiceSelectionScreen.h"
#include "tutorials/GameFtueUi.h"

using engine::Entity;
using engine::Ref;

COMPONENT(ComponentHolder)

namespace {

template <class T>
Ref<T> MakeOnce(Ref<T>& view, const engine::Template& look, const Ref<Entity>& scene) {
  if (!view && look) view = look.Make(scene)->Get<T>();
  return view;
}

}  // namespace

Ref<::GameFtueUi> ComponentHolder::GetGameFtueUi() { return MakeOnce(gameFtueUi, GameFtueUi, &entity()); }
Ref<::DiceSelectionScreen> ComponentHolder::GetDiceSelectionScreen() {
  return MakeOnce(diceSelectionScreen_, DiceSelectionScreen, &entity());
}
Ref<::ChestFtue> ComponentHolder::GetChestFtue() { return MakeOnce(chestFtue_, ChestFtue, &entity()); }

void ComponentHolder::ResumeRewards() {
  const bool isChoosing = diceSelectionScreen_ && diceSelectionScreen_->entity().IsActive();
  if (!isChoosing && !(chestFtue_ && chestFtue_->IsOpen())) GameController::Instance().InGameRewardInProcess = false;
  if (chestFtue_) Run(ActionOpenInGameFtueChest::Create());
}

Ref<Entity> ComponentHolder::GetCoinsObject() const { return CoinObject ? CoinObject.Make() : nullptr; }
