#pragma once
// The achievement that a player works on in his first games, shown over the board.

#include "actions/IAction.h"
#include "engine/Component.h"

class InGameProgressionController : public engine::Component {
 public:
  // At the end of a game. The step comes once a finished achievement has given its chest.
  void StartCollectChestAnimation(const ActionPtr& actionToRunAfterClaim);
};
