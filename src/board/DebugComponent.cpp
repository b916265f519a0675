#include "board/DebugComponent.h"

#include "engine/Template.h"
#include "foundation/Debug.h"
#include "session/GameController.h"

COMPONENT(DebugComponent)

void DebugComponent::OnCreate() {
  if (!Debug::isDebugBuild()) engine::Destroy(entity());
}

void DebugComponent::OnDebugClicked() {
  DiceLayer_Parcheesi->SetActive(!DiceLayer_Parcheesi->IsActive());
  firstDice_ = secondDice_ = 0;
}

void DebugComponent::OnFirstDiceClicked(int diceValue) {
  firstDice_ = diceValue;
  CheckAndSendDebugDice();
}

void DebugComponent::OnSecondDiceClicked(int diceValue) {
  secondDice_ = diceValue;
  CheckAndSendDebugDice();
}

void DebugComponent::CheckAndSendDebugDice() {
  if (firstDice_ <= 0 || secondDice_ <= 0) return;
  GameController::Instance().OnDebugDiceSelected(firstDice_, secondDice_);
  OnDebugClicked();
}
