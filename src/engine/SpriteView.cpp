#include "engine/SpriteView.h"

#include "engine/Template.h"

namespace engine {

COMPONENT(SpriteView)

Vec2 SpriteView::Size() const {
  if (size_.x > 0 && size_.y > 0) return size_;
  return entity().HasRect() ? entity().Size() : sprite_.Size();
}

void SpriteView::Draw(Painter& painter, const Color& colour) {
  Vec2 size = Size(), pivot = entity().HasRect() ? entity().Pivot() : Vec2{0.5f, 0.5f};
  Rect place{-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
  if (!sprite_ || !painter.Shows(place)) return;
  Rect uv{flipX_ ? 1.0f : 0.0f, flipY_ ? 1.0f : 0.0f, flipX_ ? -1.0f : 1.0f, flipY_ ? -1.0f : 1.0f};
  painter.Quad(sprite_.Measure(painter, size * painter.PixelsPerUnit()), place, colour, uv);
}

}  // namespace engine
