#include "foundation/ScrollUtilities.h"

#include "engine/Tween.h"
#include "foundation/EngineExtension.h"

using namespace engine;

COMPONENT(HorizontalScrollToTop)
COMPONENT(VerticalScrollToTop)
COMPONENT(ScrollEvents)

void HorizontalScrollToTop::ScrollToTargetObject(int index) {
  const Ref<Entity> target = scrollRect_->Content()->Child(index);
  if (glide_ || !target || !target->HasRect()) return;
  const Vec2 position = EngineExtension::CalculateFocusedScrollPosition(*scrollRect_, *target);
  glide_ = EngineExtension::GlideTo(*scrollRect_, position, animationDuration_, scrollCurve_);
}

void VerticalScrollToTop::StartScroll() {
  Stop();
  scrollRect_->SetVerticalNormalizedPosition(0);
  const float across = scrollRect_->HorizontalNormalizedPosition();
  glide_ = EngineExtension::GlideTo(*scrollRect_, {across, 1}, animationDuration_, scrollCurve_);
}

void VerticalScrollToTop::Stop() {
  if (glide_) glide_->Kill();
}

void VerticalScrollToTop::OnDisable() {
  Stop();
  if (scrollRect_) scrollRect_->SetVerticalNormalizedPosition(1);
}
