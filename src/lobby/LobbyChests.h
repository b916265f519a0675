#pragma once
// The row of chests.

#include "engine/Component.h"

class LobbyChests : public engine::Component {
 public:
  void CheckAndActivateChestSlots() {}
  void UpdateSlots() {}
};
