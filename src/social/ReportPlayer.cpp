#include "social/ReportPlayer.h"

#include "popups/PopUp.h"
#include "popups/PopupController.h"
#include "session/GameController.h"

void ReportPlayer(const std::string& pid) {
  PopupController& popups = PopupController::Instance();
  if (const PopupController::Popup object = popups.GetGenericPopup()) {
    PopUp& popup = *object->Get<PopUp>();
    popup.ButtonEnabler({.continueButton = true, .secondaryActionOnClose = true});
    popup.SetContentLocalised("REPORT_TEXT", "REPORT_USER_POPUP_TEXT");
    popup.SetButtonNameLocalised("", "", "OKAY_TOKEN");
    popups.ShowPopup(object);
  }
  GameController::Instance().reportUserRequest(pid);
}
