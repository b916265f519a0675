#include "actions/MoveSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionPawnMovement::Create(Move move) {
  return Queued("ActionPawnMovement", [] {});
}

ActionPtr ActionRefreshPawnPos::Create() {
  return AtOnce("ActionRefreshPawnPos", [] {});
}
