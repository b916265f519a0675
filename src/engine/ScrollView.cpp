#include "engine/ScrollView.h"

#include "engine/Canvas.h"
#include "engine/Template.h"

namespace engine {
namespace {

std::vector<ScrollView*>& Enabled() {
  static std::vector<ScrollView*> all;
  return all;
}

}  // namespace

COMPONENT(ScrollView)

void ScrollView::OnEnable() {
  Enabled().push_back(this);
  told_ = MeasureArea();
}

void ScrollView::OnDisable() {
  std::erase(Enabled(), this);
  finger_.reset();
  EndDrag();
  StopMovement();
}

Ref<Entity> ScrollView::Viewport() const {
  if (viewport_ || !content_) return viewport_;
  return content_->Parent();
}

ScrollCore::Area ScrollView::MeasureArea() const {
  Ref<Entity> view = Viewport();
  if (!view || !content_) return {};
  Affine toView = view->World().Inverse() * content_->World();
  return {view->LocalRect(), toView.Bounds(content_->LocalRect()), content_->Pivot()};
}

void ScrollView::MoveContent(Vec2 way) {
  if (content_ && !(way == Vec2())) content_->SetAnchored(content_->Anchored() + way);
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  MoveContent(WayTo(position, MeasureArea()));
  StopMovement();
}

void ScrollView::SetHorizontalNormalizedPosition(float position) {
  MoveContent({WayTo({position, 0}, MeasureArea()).x, 0});
  SetVelocity({0, Velocity().y});
}

void ScrollView::SetVerticalNormalizedPosition(float position) {
  MoveContent({0, WayTo({0, position}, MeasureArea()).y});
  SetVelocity({Velocity().x, 0});
}

Vec2 ScrollView::InView(Vec2 screen) const {
  Ref<Entity> view = Viewport();
  return view ? view->ToLocal(FromScreen(*view, screen, view->Position().z)).Flat() : screen;
}

void ScrollView::OnTouchDown(const Touch& touch) { StopMovement(); }

void ScrollView::OnBeginDrag(const Touch& touch) {
  if (finger_) return;
  finger_ = touch.finger;
  BeginDrag(InView(touch.at), MeasureArea());
}

void ScrollView::OnDrag(const Touch& touch) {
  if (finger_ == touch.finger) MoveContent(Drag(InView(touch.at), MeasureArea()));
}

void ScrollView::OnEndDrag(const Touch& touch) {
  if (finger_ != touch.finger) return;
  finger_.reset();
  EndDrag();
}

void ScrollView::OnWheel(Vec2 steps) { MoveContent(Wheel(steps, MeasureArea())); }

void ScrollView::AdvanceAll(float seconds) {
  std::vector<Ref<ScrollView>> all(Enabled().begin(), Enabled().end());
  for (const Ref<ScrollView>& one : all) {
    if (!one || !one->IsActiveAndEnabled()) continue;
    one->MoveContent(one->Advance(seconds, one->MeasureArea()));
    Area area = one->MeasureArea();
    if (std::exchange(one->told_, area) == area) continue;
    one->valueChanged.Raise(Normalized(area));
  }
}

}  // namespace engine
