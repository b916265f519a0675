#include "actions/PowerupSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionEnablePowerup::Create(int index) {
  return Queued("ActionEnablePowerup", [] {});
}

ActionPtr ActionResetPowerUpHighlight::Create() {
  return AtOnce("ActionResetPowerUpHighlight", [] {});
}

ActionPtr ActionShowPowerupHelpPopup::Create() {
  return AtOnce("ActionShowPowerupHelpPopup", [] {});
}
