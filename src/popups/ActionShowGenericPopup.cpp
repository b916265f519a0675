#include "popups/ActionShowGenericPopup.h"

#include "popups/PopUp.h"
#include "popups/PopupController.h"

std::shared_ptr<ActionShowGenericPopup> ActionShowGenericPopup::Create(std::string title, std::string body) {
  return Create(std::move(title), std::move(body), More());
}

std::shared_ptr<ActionShowGenericPopup> ActionShowGenericPopup::Create(std::string title, std::string body, More more) {
  QJLogger::Log("ActionShowGenericPopup" + body + " created");
  return std::make_shared<ActionShowGenericPopup>(std::move(title), std::move(body), std::move(more));
}

ActionShowGenericPopup::ActionShowGenericPopup(std::string title, std::string body, More more)
    : AbstractAction({.isQueueable = more.queueable}),
      header_(std::move(title)),
      body_(std::move(body)),
      more_(std::move(more)) {}

void ActionShowGenericPopup::Start() {
  Log(" start");
  PopupController& popups = PopupController::Instance();
  const PopupController::Popup object = popups.GetGenericPopup();
  if (!object) throw std::runtime_error("Genric popup GO null header:" + header_);
  object->Get<PopupComponent>()->HideOnBackButton = more_.backButtonClose;

  PopUp& popup = *object->Get<PopUp>();
  if (more_.setDefault) {
    popup.ChangePrimarySprite(true);
    popup.ChangeSecondarySprite(true);
  }
  popup.ButtonEnabler({.closeButton = more_.showClose,
                       .primaryButton = more_.twoButtons && !more_.showNoButtons,
                       .continueButton = !more_.twoButtons && !more_.showNoButtons,
                       .image = true,
                       .secondaryActionOnClose = more_.secondaryActionOnClose});
  if (more_.args) {
    popup.SetContentWithArgs(header_, body_, *more_.args);
  } else {
    popup.SetContentLocalised(header_, body_);
  }
  popup.SetButtonNameLocalised(more_.primaryButtonText, more_.secondaryButtonText, more_.primaryButtonText);
  popup.SetTrackingData(more_.trackingData);
  if (more_.primary) popup.OnPrimaryClicked.Add(&popup, [call = more_.primary] { call(); });
  if (more_.secondary) popup.OnSecondaryClicked.Add(&popup, [call = more_.secondary] { call(); });
  popups.ShowPopup(object);
  popup_ = popup;
  Log(" complted");
  OnComplete();
}
