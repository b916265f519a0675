#pragma once
// The base of every popup's own view. Overrides of its hooks call the base.
//
// A popup is a line in PopupNames.h, a template at the path that stands there, which begins with ui/Popup, and a view:
//
//   class KeysPopup : public PopupBase, public IPopupEnable {
//    public:
//     void OnPopupEnable() override { number_->SetText(...); }  // on every show
//     void Buy();                                               // <ColorButton click="Buy"/> in the template
//    private:
//     engine::Ref<engine::Label> number_;                       // <KeysPopup number="Content/Number"/>
//     OPERATIONS(Buy)
//     FIELDS(number_)
//   };
//   COMPONENT(KeysPopup)                                        // in the .cpp, which includes engine/Label.h
//
// One without a path of its own is included in Popups/PopupLayer.xml, among those that stand in the popup scene.
// Run(ActionShowPopup::Create(POPUPS.KEYS_POPUP)) shows it, and OpenPopup in PopupSteps.h fills it first. Telemetry is
// told of each show and hide without the view's doing. To look at one that has to be filled, give it an example
// (app/Preview.h).

#include "popups/PopupComponent.h"

class PopupBase : public engine::Component {
 public:
  static constexpr float POPUP_DEFAULT_SCALE = 1;

  // The back key: true when the view has dealt with it, so that the popup stays.
  virtual bool OnBack() { return false; }
  virtual float GetPopupScale() const { return std::min(initialScaleOnAwake_.x, initialScaleOnAwake_.y); }
  virtual engine::Vec3 GetPopupScaleVector() const { return {GetPopupScale(), GetPopupScale(), GetPopupScale()}; }

  void HidePopup();

  // Also tells the popup that it is shown whenever its object is switched on.
  bool callOnEnable = false;

 protected:
  void OnCreate() override;
  void OnEnable() override;

  const engine::Ref<PopupComponent>& Popup() const { return popupComponent_; }

  // To be called on every show, as controllers are new when the game has been loaded anew, while popups stay. The view
  // is told once all the same.
  template <class Event, class View, class F>
  static void Hear(Event& event, View* view, F function) {
    if (!event.Has(view, function)) event.Add(view, function);
  }

 private:
  engine::Ref<PopupComponent> popupComponent_;
  engine::Vec3 initialScaleOnAwake_{1, 1, 1};

  FIELDS(callOnEnable)
};
