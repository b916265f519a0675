#pragma once
// Steps that show and hide popups; they run as soon as they are submitted.

#include "actions/AbstractAction.h"
#include "popups/PopupController.h"

namespace ActionShowPopup {
ActionPtr Create(int popupName);
}
namespace ActionHidePopup {
ActionPtr Create(int popupName);
}
namespace ActionHideAllPopup {
ActionPtr Create();
}
// The same account plays elsewhere, so this app can only be left.
namespace ActionShowDisconnectPopup {
ActionPtr Create();
}
namespace ActionFadeBackground {
ActionPtr Create(const engine::Ref<engine::Entity>& bgToFade);
}

// A step that finds a popup, fills its view and shows it:
//
//   return OpenPopup<StorePopup>("ActionShowStore", POPUPS.STORE_POPUP_NEW, [=](StorePopup& store) { ... });
template <class View, class F>
ActionPtr OpenPopup(const char* name, int popup, F fill) {
  return AtOnce(name, [popup, fill] { PopupController::Instance().ShowPopup<View>(popup, fill); });
}

// The same with a popup that is there already, and nothing without one:
//
//   return AtPopup<StorePopup>("ActionRefreshStore", POPUPS.STORE_POPUP_NEW, [=](StorePopup& store) { ... });
template <class View, class F>
ActionPtr AtPopup(const char* name, int popup, F function) {
  return AtOnce(name, [popup, function] {
    if (auto view = PopupController::Instance().GetPopupInstanceByName<View>(popup)) std::invoke(function, *view);
  });
}
