#pragma once
// The base of every popup's own view. Overrides of its hooks call the base.

#include "lobby/PopupComponent.h"

class PopupBase : public engine::Component {
 public:
  static constexpr float POPUP_DEFAULT_SCALE = 1;

  // The back key: true when the view has dealt with it, so that the popup stays.
  virtual bool OnBack() { return false; }
  virtual float GetPopupScale() const { return std::min(initialScaleOnAwake_.x, initialScaleOnAwake_.y); }
  virtual engine::Vec3 GetPopupScaleVector() const { return {GetPopupScale(), GetPopupScale(), GetPopupScale()}; }

  // Also tells the popup that it is shown whenever its object is switched on.
  bool callOnEnable = false;

 protected:
  void OnCreate() override;
  void OnEnable() override;

  const engine::Ref<PopupComponent>& Popup() const { return popupComponent_; }

 private:
  engine::Ref<PopupComponent> popupComponent_;
  engine::Vec3 initialScaleOnAwake_{1, 1, 1};

  FIELDS(callOnEnable)
};
