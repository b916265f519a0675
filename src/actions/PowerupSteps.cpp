#include "actions/PowerupSteps.h"

#include "actions/AbstractAction.h"

ActionPtr ActionEnablePowerup::Create(int index) {
  return Queued("ActionEnablePowerup", [] {});
}

ActionPtr ActionUpdatePowerUp::Create(int userIndex, int powerUpCashLeft, int powerUpCount) {
  return AtOnce("ActionUpdatePowerUp", [] {});
}

ActionPtr ActionResetPowerUpHighlight::Create() {
  return AtOnce("ActionResetPowerUpHighlight", [] {});
}

ActionPtr ActionShowPowerupHelpPopup::Create() {
  return AtOnce("ActionShowPowerupHelpPopup", [] {});
}
