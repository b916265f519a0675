#include "popups/NativeDialogController.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "foundation/Texts.h"

template void AbstractController<NativeDialogController>::Make();

void NativeDialogController::Show(const std::string& title, const std::string& body, const std::string& positiveText,
                                  const std::string& negativeText, engine::Callback<> positiveAction,
                                  engine::Callback<> negativeAction) {
  positiveAction_ = std::move(positiveAction);
  negativeAction_ = std::move(negativeAction);
  if (Utils::IsBlank(positiveText) || Utils::IsBlank(negativeText)) return;
  engine::The<engine::Device>().ShowAlert({title, body, positiveText, negativeText},
                                          {this, &NativeDialogController::OnCallback});
}
