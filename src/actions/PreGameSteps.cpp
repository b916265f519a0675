#include "actions/PreGameSteps.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "lobby/ActionShowGenericPopup.h"

ActionPtr ActionShow2v2PreGameStart::Create(bool show, const std::string& privateKey, bool isHost,
                                            std::int64_t betAmount) {
  return Queued("ActionShow2v2PreGameStart", [] {});
}

ActionPtr ActionShowAndFillInviteLayerPrivateTable::Create(bool show, const std::string& privateKey, bool isHost,
                                                           std::int64_t betAmount) {
  return Queued("ActionShowAndFillInviteLayerPrivateTable", [] {});
}

ActionPtr ActionShowVideoPreview::Create(bool isHost, const std::string& privateKey, std::int64_t bet,
                                         bool reconnected) {
  return Queued("ActionShowVideoPreview", [] {});
}

ActionPtr ActionOnPrivateTableError::Create(bool firePopup) {
  return AtOnce("ActionOnPrivateTableError", [firePopup] {
    if (firePopup)
      ActionController::Instance().RunAction(ActionShowGenericPopup::Create("ERROR_POPUP_TITLE", "PRIVATE_POP_TEXT4"));
  });
}
