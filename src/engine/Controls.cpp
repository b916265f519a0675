#include "engine/Button.h"
#include "engine/Slider.h"
#include "engine/Template.h"
#include "engine/Toggle.h"

namespace engine {

COMPONENT(Button)
COMPONENT(Toggle)
COMPONENT(ToggleGroup)
COMPONENT(Slider)

void Button::OnClick(const Touch& touch) {
  if (IsInteractable()) click.Raise();
}

// ---- Toggles

void Toggle::OnCreate() {
  Selectable::OnCreate();
  if (group_) group_->toggles_.push_back(this);
  if (mark_) mark_->SetActive(isOn_);
}

void Toggle::Turn(bool isOn, bool notify) {
  if (isOn == isOn_) return;
  isOn_ = isOn;
  if (mark_) mark_->SetActive(isOn);
  if (isOn && group_)
    for (const Ref<Toggle>& other : std::vector(group_->toggles_))
      if (other && !(other == Ref<Toggle>(this))) other->Turn(false, notify);
  if (notify) valueChanged.Raise(isOn);
}

void Toggle::OnClick(const Touch& touch) {
  if (!IsInteractable()) return;
  if (isOn_ && group_ && !group_->mayAllBeOff_) return;
  SetIsOn(!isOn_);
}

void ToggleGroup::TurnAllOff() {
  for (const Ref<Toggle>& one : std::vector(toggles_))
    if (one) one->SetIsOn(false);
}

Ref<Toggle> ToggleGroup::On() const {
  for (const Ref<Toggle>& one : toggles_)
    if (one && one->IsOn()) return one;
  return nullptr;
}

// ---- Sliders

void Slider::OnCreate() {
  Selectable::OnCreate();
  SetValueWithoutNotify(value_);
}

void Slider::SetRange(float min, float max) {
  min_ = min;
  max_ = max;
  SetValue(value_);
}

void Slider::SetValueWithoutNotify(float value) {
  if (wholeNumbers_) value = std::round(value);
  value_ = std::clamp(value, min_, std::max(min_, max_));
  float part = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
  if (fill_) {
    RectPlace place = fill_->Place();
    place.min.x = 0;
    place.max.x = part;
    fill_->SetPlace(place);
  }
  if (handle_) {
    RectPlace place = handle_->Place();
    place.min.x = place.max.x = part;
    handle_->SetPlace(place);
  }
}

void Slider::SetValue(float value) {
  float before = value_;
  SetValueWithoutNotify(value);
  if (value_ != before) valueChanged.Raise(value_);
}

void Slider::Follow(const Touch& touch) {
  Ref<Entity> way = handle_ ? handle_->Parent() : fill_ ? fill_->Parent() : nullptr;
  if (!way || !IsInteractable()) return;
  Rect rect = way->LocalRect();
  float x = way->ToLocal(FromScreen(*way, touch.at, way->Position().z)).x;
  if (rect.width > 0) SetValue(min_ + Clamp01((x - rect.x) / rect.width) * (max_ - min_));
}

void Slider::OnPress(const Touch& touch) {
  Selectable::OnPress(touch);
  Follow(touch);
}

void Slider::OnDrag(const Touch& touch) { Follow(touch); }

}  // namespace engine
