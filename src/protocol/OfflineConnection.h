#pragma once
// The connection of one local player to the game server inside the app.

#include "protocol/Connection.h"

class OfflineConnection;

// That server, as its connections see it: texts in, texts out. A connection's URL is the id of its session.
class OfflineServer {
 public:
  virtual ~OfflineServer() = default;

  virtual bool HasSession(const std::string& id) const = 0;
  // Answers with OfflineOnOpen.
  virtual void OnConnectionCreated(OfflineConnection& connection) = 0;
  virtual void OnMessage(OfflineConnection& connection, const std::string& text) = 0;
  // Forgets the session and its player.
  virtual void CloseConnection(OfflineConnection& connection) = 0;
};

class OfflineConnection : public Connection {
 public:
  static engine::Ref<OfflineConnection> Create(std::string url, OfflineServer& server) {
    engine::Ref<OfflineConnection> connection = Make<OfflineConnection>(std::move(url));
    connection->server_ = &server;
    return connection;
  }

  // Without it, messages reach the listener inside the call, so the server must then stay on the main thread.
  bool AllowMultiThreading() const { return allowMultiThreading_; }
  void SetAllowMultiThreading(bool allow) { allowMultiThreading_ = allow; }

  // For the server, from any thread
  void OfflineOnOpen() { connectionActions_->Add({engine::SocketEvent::Kind::Opened}); }
  void OfflineOnMessage(std::string text);
  void OfflineOnClose() { connectionActions_->Add({engine::SocketEvent::Kind::Closed}); }

  using Connection::SendMessage;
  void SendMessage(const std::string&) override {}  // never open: its owner hands texts to the server
  void Close() override;

 private:
  OfflineServer* server_ = nullptr;  // that it belongs to
  bool allowMultiThreading_ = true;
};
