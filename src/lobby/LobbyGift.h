#pragma once
// What a new player finds in the lobby: a question, and two chests to begin with.

#include "engine/Component.h"

class LobbyGift : public engine::Component {
 public:
  bool IsSurveyOn() const { return false; }
  void ShowFTUEClickTestPopup() {}
  bool ShowChestGrant() { return false; }  // false when there are none for him
  void AutomaticallyClickFTUEChestGrantPopup() {}
};
