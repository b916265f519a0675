#pragma once
// Pictures on a canvas.

#include "engine/Canvas.h"
#include "engine/Picture.h"

namespace engine {

class Camera;

// Which part of a picture is shown when it is filled: it grows in that direction, or around its middle from the top.
enum class FillKind : std::uint8_t { Whole, Right, Left, Up, Down, Clockwise, Counterclockwise };

// How a picture of another shape lies in its rectangle: stretched, whole, or cut at two sides.
enum class Aspect : std::uint8_t { Stretch, Fit, Cover };

// A sprite in the rectangle of its entity; without one plain colour.
class Image : public Graphic {
 public:
  // The override is shown in place of the sprite until it is taken away.
  const Sprite& GetSprite() const { return sprite_; }
  void SetSprite(const Sprite& sprite) { sprite_ = sprite; }
  void SetOverrideSprite(const Sprite& sprite) { override_ = sprite; }
  const Sprite& Shown() const { return override_ ? override_ : sprite_; }

  float Fill() const { return fill_; }  // 0 to 1
  void SetFill(float amount) { fill_ = Clamp01(amount); }
  void SetFillKind(FillKind kind) { fillKind_ = kind; }
  void SetFlips(bool x, bool y) { flipX_ = x, flipY_ = y; }
  void SetNativeSize();  // the entity takes that of the sprite

  Vec2 PreferredSize() override { return Shown().Size(); }
  void Draw(Painter& painter, const Color& colour) override;

 private:
  float Scale(const Painter& painter);
  void DrawSlices(Painter& painter, const Color& colour, const Rect& place, float pixels) const;
  bool FlipsX() const { return flipX_ != (turns_ && entity().IsMirrored()); }
  bool MakePart(Painter::Part& part) const;  // mirrored and filled; false when nothing is left
  void DrawRing(Painter& painter, const TexturePtr& texture, const Color& colour, const Rect& place) const;

  Sprite sprite_, override_;
  float slice_ = 0;   // the border that keeps its size while the rest is stretched, in units of the sprite
  float corner_ = 0;  // radius of rounded corners, in units; with half the size the picture is round
  FillKind fillKind_ = FillKind::Whole;
  float fill_ = 1;
  Aspect aspect_ = Aspect::Stretch;
  bool flipX_ = false, flipY_ = false;
  bool turns_ = false;  // an arrow along the line: it follows the way in which the player reads
  float scale_ = 0;     // in which it was drawn last

  FIELDS(sprite_, slice_, corner_, fillKind_, fill_, aspect_, flipX_, flipY_, turns_)
};

// What an off-screen camera sees.
class CameraImage : public Graphic {
 public:
  void Draw(Painter& painter, const Color& colour) override;

 private:
  Ref<Camera> camera_;

  FIELDS(camera_)
};

}  // namespace engine

ENUM_WORDS(engine::FillKind, "whole", "right", "left", "up", "down", "clockwise", "counterclockwise")
ENUM_WORDS(engine::Aspect, "stretch", "fit", "cover")
