#include "actions/AutoPlaySteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionAutoBot::Create(int userIndex, bool autoBotOn) {
  return AtOnce("ActionAutoBot", [] {});
}
