#include "video/GrantAccessPopup.h"

#include "foundation/Telemetry.h"

COMPONENT(GrantAccessPopup)

void GrantAccessPopup::Init(const engine::Callback<>& onClose, bool actionApplicability) {
  onCloseClick_ = onClose;
  invokeActionOnClick_ = actionApplicability;
}

void GrantAccessPopup::onClickDestroyAction() {
  Telemetry::Count({"popup", 1, "access", "permission_denied_popup"});
  const engine::Callback<> goOn = std::exchange(onCloseClick_, {});
  Popup()->HidePopup();
  if (invokeActionOnClick_) goOn();
}
