#include "protocol/TCPConnection.h"

engine::Ref<TCPConnection> TCPConnection::Create(std::string url, int port) {
  engine::Ref<TCPConnection> made = Make<TCPConnection>(std::move(url));
  made->port_ = port;
  return made;
}

void TCPConnection::ConnectTcp() { client_ = std::make_unique<engine::TcpClient>(URL(), port_, connectionActions_); }

void TCPConnection::SendMessage(const std::string& text) {
  if (client_) client_->SendMessage(text);
}

void TCPConnection::Close() {
  Connection::Close();
  client_ = nullptr;
}

std::string TCPConnection::ConnectAddress() const {
  return client_ && !connectAddress_.empty() ? connectAddress_ : "NoEndPoint";
}

void TCPConnection::Handle(const engine::SocketEvent& event) {
  using Kind = engine::SocketEvent::Kind;
  if (event.kind == Kind::Opened) connectAddress_ = event.text;
  if (event.kind == Kind::Error || event.kind == Kind::Closed) client_ = nullptr;
  Tell(event);
}
