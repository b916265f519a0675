#pragma once
// The cards that lead into a game.

#include "engine/Component.h"

class LobbyModes : public engine::Component {
 public:
  void OnlineStartgamepopup(bool isExpert);
  void OnComputerGamePressed();
  void RemoveOnlineSpinner();

 private:
  engine::Ref<engine::Entity> OnlineButton;

  FIELDS(OnlineButton)
  OPERATIONS(OnlineStartgamepopup, OnComputerGamePressed)
};
