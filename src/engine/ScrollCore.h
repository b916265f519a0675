#pragma once
// How everything that scrolls moves: drags, inertia, edges. It moves nothing by itself, but tells the way that the
// content has to go. Places and speeds are in units of the view's space.

#include "engine/Fields.h"
#include "engine/Math.h"

namespace engine {

enum class MovementType : std::uint8_t {
  Unrestricted,
  Elastic,  // an edge gives way and springs back
  Clamped,
};

class ScrollCore {
 public:
  bool horizontal = true, vertical = true;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;  // seconds, about, in which an edge springs back
  float rubberScale = 1;    // how far an edge gives way under a finger
  bool inertia = true;
  float decelerationRate = 0.135f;  // the part of the speed that is left after a second

  Vec2 Velocity() const { return velocity_; }
  void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
  void StopMovement() { velocity_ = {}; }
  bool IsDragging() const { return isDragging_; }

 protected:
  // What is seen and what is scrolled. Content that is smaller than the view rests where its pivot says.
  struct Area {
    Rect view, content;
    Vec2 pivot{0.5f, 0.5f};
    friend bool operator==(const Area&, const Area&) = default;
  };

  void BeginDrag(Vec2 finger, const Area& area);
  Vec2 Drag(Vec2 finger, const Area& area);
  void EndDrag() { isDragging_ = false; }
  Vec2 Wheel(Vec2 steps, const Area& area) const;
  // Once a frame.
  Vec2 Advance(float seconds, const Area& area);
  // For code that moves the content otherwise, as when rows go and come at its ends: a drag goes on from there.
  void Shifted(Vec2 way);

  // 0 to 1 from the left and from the bottom, and the way to such a position.
  static Vec2 Normalized(const Area& area);
  static Vec2 WayTo(Vec2 normalized, const Area& area);

 private:
  // One direction of the area.
  struct Line;
  float Settle(float& velocity, float seconds, const Line& line) const;

  Vec2 velocity_;
  bool isDragging_ = false;
  Vec2 finger_, start_;  // as the drag began: the finger, the content's lower left corner
  Vec2 last_;            // that corner in the last frame
};

}  // namespace engine

ENUM_WORDS(engine::MovementType, "unrestricted", "elastic", "clamped")
