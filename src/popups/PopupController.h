#pragma once
// The one owner of all popups: finds or loads them, stacks those that are shown, and holds some back while the lobby
// is busy. See PopupNames.h for the keys.

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/World.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"
#include "popups/PopupNames.h"

namespace engine {
class Canvas;
}
class PopupComponent;
class PopupPool;

class PopupController : public AbstractController<PopupController> {
 public:
  using Popup = engine::Ref<engine::Entity>;

  // Finding. Popups are hidden when they come, and can be filled at once. None without the popup scene.
  Popup GetPopup(int popupNameHash);                 // loads it when needed
  Popup GetPopupInstanceByName(int nameHash) const;  // never loads; one placed in the popup scene only while shown
  template <class View>
  engine::Ref<View> GetPopup(int popupNameHash) {
    Popup popup = GetPopup(popupNameHash);
    return popup ? popup->Get<View>() : nullptr;
  }
  template <class View>
  engine::Ref<View> GetPopupInstanceByName(int nameHash) const {
    Popup popup = GetPopupInstanceByName(nameHash);
    return popup ? popup->Get<View>() : nullptr;
  }
  Popup GetGenericPopup();            // an idle message popup, or a new one
  Popup GetResultPopup(int id = -1);  // -1 for the one last asked for
  Popup GetPopupInstance(int id);     // by its place in the stack; the lowest is 1
  int GetStarterPackPopupHash() const;

  // Showing: true when the popup is shown now, false when it has to wait or is there already.
  bool ShowPopup(const Popup& popup, bool doNotBlock = false);
  bool ShowPopup(int popupHash) { return ShowPopup(GetPopup(popupHash)); }
  bool ShowPopup(const Popup& popup, const engine::Ref<engine::Canvas>& hudCanvas);  // with the HUD above it
  // Finds it, fills its view and shows it: ShowPopup<StorePopup>(POPUPS.STORE_POPUP_NEW, [=](auto& store) { ... })
  template <class View, class F>
    requires std::is_invocable_v<F, View&>
  bool ShowPopup(int popupHash, F&& fill, bool doNotBlock = false) {
    auto view = GetPopup<View>(popupHash);
    if (!view) return TellMissing(popupHash);
    std::invoke(std::forward<F>(fill), *view);
    return ShowPopup(GetPopup(popupHash), doNotBlock);
  }
  bool TellMissing(int popupHash) const;  // one that was to be shown; false

  // Hiding: true when it was shown.
  bool HidePopup(const Popup& popup);
  bool HidePopup(const engine::Ref<PopupComponent>& popup);
  bool HidePopup(int nameHash) { return HidePopup(GetPopupInstanceByName(nameHash)); }
  bool CheckIfActiveAndHide(int nameHash) { return IsActive(nameHash) && HidePopup(nameHash); }
  void HideAllActivePopups();    // the ten uppermost
  bool TryClosingActivePopup();  // as the back key does; false when none is there
  bool TryClosingTopPopup();     // off the stack at once, without its hide callbacks

  // What is shown. Popups that let touches through don't count as active.
  bool IsActive(int nameHash) const;
  bool IsShownOrWaits(const Popup& popup) const;
  bool IsAnyPopupActive() const { return bool(GetActivePopupComponent()); }
  engine::Ref<PopupComponent> GetActivePopupComponent() const;
  std::string GetActivePopup() const;  // its name in telemetry, or ""

  // In the lobby some popups wait while a tutorial or a full-screen feature is on. They come a second after the end of
  // a tutorial is told or a popup has closed, else with the next lobby.
  bool IsPopupBlocked(const std::string& popupName) const;
  void OnPopupUnblocked();
  void CheckAndShowQueuedPopups();
  void ClearQueuedPopups() { queuedPopups_.clear(); }

  // The HUD above the popups, until the popup that is now the top one hides; false when it is there already.
  bool ShowCanvasOnTop(const engine::Ref<engine::Canvas>& hudCanvas);
  void ResetHudCanvas();

  // Popups as they come and go; 0 is hidden.
  engine::Event<const std::string&, int> OnPopUpViewStateChangedEvent;
  void TriggerPopUpViewStateEvent(const std::string& inName, int inViewState) {
    OnPopUpViewStateChangedEvent(inName, inViewState);
  }

  // For the popup scene
  void SetPopupParent(const engine::Ref<engine::Entity>& parent) { currentParent_ = parent; }
  void HandlePopupDestroy(const Popup& popup);
  void HandleAllPopupDestroy();

 private:
  struct HudRaise {
    engine::Ref<engine::Canvas> canvas;
    int previousOrder;
    Popup popup;  // whose hiding lowers it again; may be none
  };
  struct Creation {
    std::string name;
    std::int64_t milliseconds;
  };

  Popup Load(int popupNameHash);
  std::vector<Popup>& Stack();  // without those that are gone
  int NextOrder() const;
  void RaiseHud(const engine::Ref<engine::Canvas>& canvas, const Popup& popup);
  void LowerHudOf(const Popup& popup);
  void NoteCreation(const Popup& popup, std::int64_t startedAt);
  engine::Routine CountCreation();
  engine::Routine UpdateChestSlots();

  engine::Ref<engine::Entity> currentParent_;
  std::vector<Popup> popupStack_, queuedPopups_;
  std::vector<HudRaise> hudRaises_;
  int openingOrder_ = 0;  // of the popup that opens at this moment
  int m_result_popup_in_use_ = -1;
  std::optional<Creation> creation_;
};
extern template void AbstractController<PopupController>::Make();
