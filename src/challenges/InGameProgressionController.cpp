#include "challenges/InGameProgressionController.h"

#include "actions/ActionController.h"
#include "engine/Template.h"

COMPONENT(InGameProgressionController)

void InGameProgressionController::StartCollectChestAnimation(const ActionPtr& actionToRunAfterClaim) {
  ActionController::Instance().RunAction(actionToRunAfterClaim);
}
