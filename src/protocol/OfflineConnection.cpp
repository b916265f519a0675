#include "protocol/OfflineConnection.h"

#include "protocol/SessionQuestions.h"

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
  if (OfflineServer* server = AskSession().offlineServer()) server->CloseConnection(*this);
  Connection::Close();
}
