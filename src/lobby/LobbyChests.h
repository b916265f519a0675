#pragma once
// The row of chests, and the two chests that a new player gets.

#include "engine/Component.h"

class LobbyChests : public engine::Component {
 public:
  void CheckAndActivateChestSlots() {}
};
