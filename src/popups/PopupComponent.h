#pragma once
// What every popup carries on its root object: how it opens, closes and is counted. Its own view, a PopupBase, stands
// beside it.

#include <string>

#include "engine/Component.h"
#include "engine/Math.h"
#include "foundation/Enums.h"

namespace engine {
class Button;
class Canvas;
class CanvasGroup;
class Tween;
}  // namespace engine

// What a popup's view may implement
class IPopupEnable {
 public:
  virtual ~IPopupEnable() = default;
  virtual void OnPopupEnable() = 0;  // on every show
};
class IPopupDisable {
 public:
  virtual ~IPopupDisable() = default;
  virtual void OnPopupDisable() = 0;  // on every hide
};
class IPopupInitialize {
 public:
  virtual ~IPopupInitialize() = default;
  virtual void OnPopupInitialize() = 0;  // after a show by ActionShowPopup, also when that has to wait
};

// Templates can name only those that there is an animation for.
enum class AnimationType { ZoomInbounces };
ENUM_WORDS(AnimationType, "ZoomInbounces")

class PopupComponent : public engine::Component {
 public:
  // Closing by the player. What is added hears the close button and, where its tap hides the popup, the overlay.
  void CloseButtonClicked();
  void HidePopup();
  void ShowCloseButton();
  void HideCloseButton();
  template <class O, class F>
  void AddCloseListener(O* owner, F function) {
    for (engine::Event<>* click : CloseClicks()) click->Add(owner, function);
  }
  void RemoveCloseListener();  // all of them
  void ChangeOverlayTapType(bool enable);

  // Called in the order of adding, after the popup itself has come or gone. `Set` takes the place of all that is there,
  // also of what shows and hides the popup.
  template <class O, class F>
  void AddShowDelegate(O* owner, F function) {
    showDel_.Add(owner, function);
  }
  template <class O, class F>
  void SetShowDelegate(O* owner, F function) {
    showsItself_ = false;
    showDel_.Clear();
    showDel_.Add(owner, function);
  }
  template <class O, class F>
  void AddHideDelegate(O* owner, F function) {
    hideDel_.Add(owner, function);
  }
  template <class O, class F>
  void SetHideDelegate(O* owner, F function) {
    hidesItself_ = false;
    hideDel_.Clear();
    hideDel_.Add(owner, function);
  }
  template <class O, class F>
  void RemoveHideDelegate(O* owner, F function) {
    hideDel_.Remove(owner, function);
  }
  template <class O, class F>
  bool IsHideDelegatePresent(O* owner, F function) const {
    return hideDel_.Has(owner, function);
  }
  // On the back key, whether or not it hides the popup
  template <class O, class F>
  void AddBackDelegate(O* owner, F function) {
    backDel_.Add(owner, function);
  }
  template <class O, class F>
  void RemoveBackDelegate(O* owner, F function) {
    backDel_.Remove(owner, function);
  }

  // Layout
  float GetPopupScale() const { return std::min(initialScaleOnAwake_.x, initialScaleOnAwake_.y); }
  engine::Vec3 GetPopupScaleVector() const;
  int SortingOrder() const;  // that of its canvas
  void IncreaseSortingOrder(int minOrder);
  void MoveContentDown(engine::Vec3 moveBy);  // from where its template has it

  // For PopupController
  void ShowInternal();
  void HideInternal();
  void HideOnInstantiate();
  bool CanHandleBack();  // the popup stays

  // Of the template
  PawnmereFeature m_pawnmereFeature = PawnmereFeature::NONE;  // whose tutorial hears that it has closed
  engine::Ref<engine::Button> CloseButton, OverLay;           // either may be missing
  engine::Ref<engine::Entity> Content;                        // what the open animation scales
  bool AnimateOnLaunch = true;
  bool HideOnBackButton = true;
  bool HideOnOverlayTap = true;
  bool DestroyOnHide = false;
  bool ClickThrough = false;  // never counts as the active popup
  AnimationType Animation = AnimationType::ZoomInbounces;
  std::string popupName;  // in telemetry; that of the object where none is given
  std::string family;     // there, too, where whoever shows it gives none

  // As it is shown
  bool isActive = false;
  int Id = 0;                              // its place in the order of all that are shown; 0 while hidden
  std::int64_t ShowStartMs = 0;            // since 1970
  std::string s_class, s_family, s_genus;  // telemetry of one show and hide, by whoever shows it

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  std::vector<engine::Event<>*> CloseClicks() const;
  void onShow();
  void onHide();
  void FindCanvas();
  void Open();
  void Count(int count, const char* phylum);

  engine::Ref<engine::Canvas> thisCanvas_;
  engine::Ref<engine::CanvasGroup> thisCanvasGroup_;
  engine::Ref<IPopupEnable> enableComp_;
  engine::Ref<IPopupDisable> disableComp_;
  engine::Vec3 initialScaleOnAwake_{1, 1, 1}, initialPosition_;
  engine::Ref<engine::Tween> opening_;
  engine::Event<> showDel_, hideDel_, backDel_;
  bool showsItself_ = true, hidesItself_ = true;

  OPERATIONS(CloseButtonClicked, HidePopup)
  FIELDS(m_pawnmereFeature, CloseButton, OverLay, Content, AnimateOnLaunch, HideOnBackButton, HideOnOverlayTap,
         DestroyOnHide, ClickThrough, Animation, popupName, family, thisCanvas_, thisCanvasGroup_, enableComp_,
         disableComp_)
};
