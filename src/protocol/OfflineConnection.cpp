#include "protocol/OfflineConnection.h"

void OfflineConnection::OfflineOnMessage(std::string text) {
  engine::SocketEvent event{engine::SocketEvent::Kind::Text, std::move(text)};
  if (allowMultiThreading_) {
    connectionActions_->Add(std::move(event));
  } else {
    Handle(event);
  }
}

void OfflineConnection::Close() {
  if (IsDestroyed()) return;
  server_->CloseConnection(*this);
  Connection::Close();
}
