#include "store/StoreSteps.h"

#include "actions/ActionController.h"
#include "lobby/ActionShowGenericPopup.h"
#include "lobby/PopupSteps.h"
#include "protocol/NetworkController.h"
#include "store/StoreController.h"

ActionPtr ActionShowStore::Create(const std::string&) {
  return AtOnce("ActionShowStore", [] {
    if (NetworkController::Instance().IsUserOffline())
      return Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN"));
    StoreController::Instance().SetShowStoreHighlight(false);
    Run(ActionShowPopup::Create(POPUPS.STORE_POPUP_NEW));
  });
}
