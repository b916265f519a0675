#include "actions/HudSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionUpdateInGameHud::Create(std::int64_t coins, std::int64_t cash) {
  return AtOnce("ActionUpdateInGameHud", [] {});
}

ActionPtr ActionUpdateEnabledStateForStartButton::Create() {
  return Queued("ActionUpdateEnabledStateForStartButton", [] {});
}
