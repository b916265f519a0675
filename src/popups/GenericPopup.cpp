#include "popups/GenericPopup.h"

#include "engine/Label.h"
#include "popups/Taps.h"

COMPONENT(GenericPopup)

void GenericPopup::Initialize(const std::string& header, const std::string& body, bool showBoth) {
  Header->SetText(header);
  Body->SetText(body);
  Primary->SetActive(showBoth);
  Secondary->SetActive(showBoth);
  Continue->SetActive(!showBoth);
}

void GenericPopup::Close() {
  Taps::Click();
  PopupController::Instance().HidePopup(Popup());
}
