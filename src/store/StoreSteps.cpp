#include "store/StoreSteps.h"

#include "actions/ActionController.h"
#include "foundation/Constants.h"
#include "lobby/ActionShowGenericPopup.h"
#include "lobby/PopupSteps.h"
#include "protocol/NetworkController.h"
#include "store/StoreController.h"
#include "store/StorePopup.h"

ActionPtr ActionShowStore::Create(const std::string& currencyType) {
  return AtOnce("ActionShowStore", [currencyType] {
    if (NetworkController::Instance().IsUserOffline())
      return Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN"));
    StoreController::Instance().SetShowStoreHighlight(false);
    PopupController& popups = PopupController::Instance();
    popups.ShowPopup(POPUPS.STORE_POPUP_NEW);
    const auto store = popups.GetPopupInstanceByName<BuyPopupnew>(POPUPS.STORE_POPUP_NEW);
    if (store && currencyType == CURRENCY_TYPE::COINS) store->ScrollToCoins();
    if (store && currencyType == CURRENCY_TYPE::CASH) store->ScrollToCash();
  });
}
