#include "protocol/Connection.h"

void Connection::Close() {
  openListener_ = nullptr;
  closeListener_ = errorListener_ = messageListener_ = nullptr;
  engine::Destroy(entity());
}

// A listener that throws ends the round; the rest comes in the next frame.
void Connection::OnFrame() {
  while (!IsDestroyed()) {
    std::optional<engine::SocketEvent> event = connectionActions_->Take();
    if (!event) return;
    Handle(*event);
  }
}

void Connection::Tell(const engine::SocketEvent& event) {
  using Kind = engine::SocketEvent::Kind;
  if (event.kind == Kind::Opened) return openListener_(*this);
  const TextListener& listener = event.kind == Kind::Text    ? messageListener_
                                 : event.kind == Kind::Error ? errorListener_
                                                             : closeListener_;
  listener(*this, event.text);
}
