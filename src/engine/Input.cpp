#include "engine/Input.h"

namespace engine::Input {
namespace {

std::vector<InputEvent>& Waiting() {
  static std::vector<InputEvent> waiting;
  return waiting;
}

}  // namespace

void Push(InputEvent event) { Waiting().push_back(std::move(event)); }
std::vector<InputEvent> Take() { return std::exchange(Waiting(), {}); }

Event<>& OnCameraKey() {
  static Event<> event;
  return event;
}

Event<>& OnSpaceKey() {
  static Event<> event;
  return event;
}

Event<const Entity&>& OnClick() {
  static Event<const Entity&> event;
  return event;
}

Event<bool&>& OnCloseWindow() {
  static Event<bool&> event;
  return event;
}

}  // namespace engine::Input
