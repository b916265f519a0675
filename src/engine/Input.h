#pragma once
// What the player does, in the order in which it happened. The window puts it in at the start of a frame, tests at any
// time; the touch system takes it out.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/Math.h"

namespace engine {

class Entity;

// To the letter beside it, to the line above or below, and to the ends of its line.
enum class CaretKey : std::uint8_t { Left, Right, Up, Down, Home, End };

struct InputEvent {
  enum class Kind : std::uint8_t {
    Down,  // a finger or the mouse button
    Move,  // only while it is down
    Up,
    Cancel,  // the touch ended without an up, as when the window went away
    Back,    // the back key, or Escape
    Text,    // typed or pasted, UTF-8
    Erase,   // the letter before the cursor
    Delete,  // the one behind it
    Caret,   // leads the cursor as `caretKey` says
    Enter,
    Wheel,   // of the mouse, by `steps`
    Camera,  // F12: keep what the screen shows
    Space,   // the key, while nobody types
  };

  Kind kind;
  Vec2 at;         // screen units, from the lower left corner
  int finger = 0;  // 0 is the mouse or the first finger
  std::string text;
  Vec2 steps;  // up and to the right
  CaretKey caretKey{};
};

namespace Input {

void Push(InputEvent event);
std::vector<InputEvent> Take();  // all since the last call

// Before OnFrame
Event<>& OnCameraKey();
Event<>& OnSpaceKey();
Event<const Entity&>& OnClick();  // whatever was clicked, before it hears so itself

// The player closes the window. The app quits, unless a listener sets this because it asks him first.
Event<bool&>& OnCloseWindow();

}  // namespace Input
}  // namespace engine
