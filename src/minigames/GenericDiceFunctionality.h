#pragma once
// A die of the jackpot: it tumbles until the server has rolled.

#include "engine/Component.h"
#include "engine/Entity.h"

class GenericDiceFunctionality : public engine::Component {
 public:
  void TryRolling();
  void DiceSettle(int value);  // on that face, at once; 0 for its logo
  void Reset() { DiceSettle(0); }

 protected:
  void OnDisable() override { roll_.Stop(); }

 private:
  engine::Routine Roll();

  engine::Ref<engine::Entity> Body, Logo;
  float DiceSpeed = 0.35f;  // seconds until it tumbles another way
  engine::RoutineHandle roll_;

  FIELDS(Body, Logo, DiceSpeed)
};
