#include "lobby/NativeDialogController.h"

#include "engine/Device.h"
#include "engine/Service.h"

void NativeDialogController::Show(const std::string& title, const std::string& body, const std::string& positiveText,
                                  const std::string& negativeText, engine::Callback<> positiveAction,
                                  engine::Callback<> negativeAction) {
  positiveAction_ = std::move(positiveAction);
  negativeAction_ = std::move(negativeAction);
  if (positiveText.empty() || negativeText.empty()) return;
  engine::The<engine::Device>().ShowAlert({title, body, positiveText, negativeText},
                                          {this, &NativeDialogController::OnCallback});
}
