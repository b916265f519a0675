#pragma once
// Small things that stand beside a scroll view.

#include "engine/Curve.h"
#include "engine/ScrollView.h"

namespace engine {
class Tween;
}

// Brings one child of the content into the middle of the view.
class HorizontalScrollToTop : public engine::Component {
 public:
  void ScrollToTargetObject(int index);  // not while it is on its way to another one

 private:
  engine::Ref<engine::ScrollView> scrollRect_;
  engine::Curve scrollCurve_;
  float animationDuration_ = 1;
  engine::Ref<engine::Tween> glide_;

  FIELDS(scrollRect_, scrollCurve_, animationDuration_)
};

// Shows a whole list from its bottom up to its top, where it is also left when its screen goes.
class VerticalScrollToTop : public engine::Component {
 public:
  void StartScroll();

 protected:
  void OnDisable() override;

 private:
  void Stop();

  engine::Ref<engine::ScrollView> scrollRect_;
  engine::Curve scrollCurve_;
  float animationDuration_ = 2;
  engine::Ref<engine::Tween> glide_;

  FIELDS(scrollRect_, scrollCurve_, animationDuration_)
};

// Tells when the player begins to drag the scroll view on the same object.
class ScrollEvents : public engine::Component, public engine::Draggable {
 public:
  engine::Event<> OnDragDel;
  void OnBeginDrag(const engine::Touch& touch) override { OnDragDel.Raise(); }
};
