#pragma once
// The controls above the board.

#include "engine/Component.h"

// The menu of a game.
class BurgerMenu : public engine::Component {
 public:
  void OnKeyBackClickedInternal();  // opens or closes it

 private:
  FIELDS()
};

class InGameHudComponent : public engine::Component {
 public:
  engine::Ref<::BurgerMenu> BurgerMenu;

  void RefreshValues();

 private:
  FIELDS(BurgerMenu)
};
