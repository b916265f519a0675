#pragma once
// Lets developers choose their next dice, from the menu of a game. Players don't have it.

#include "engine/Component.h"

class DebugComponent : public engine::Component {
 public:
  void OnDebugClicked();  // shows or hides the choice
  // Both are needed, in any order.
  void OnFirstDiceClicked(int diceValue);
  void OnSecondDiceClicked(int diceValue);

 protected:
  void OnCreate() override;

 private:
  void CheckAndSendDebugDice();

  engine::Ref<engine::Entity> DiceLayer_Parcheesi;
  int firstDice_ = 0, secondDice_ = 0;  // 0 until chosen

  FIELDS(DiceLayer_Parcheesi)
  OPERATIONS(OnDebugClicked, OnFirstDiceClicked, OnSecondDiceClicked)
};
