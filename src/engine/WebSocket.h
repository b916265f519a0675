#pragma once
// One WebSocket to one address. What happens on it goes into the given queue.

#include <memory>
#include <string>

#include "engine/SocketEvents.h"

namespace engine {

namespace detail {
class SocketSession;
}

struct WebSocketOptions {
  std::string protocol;                    // the subprotocol that is asked for
  double patience = 30;                    // real seconds for the way to an open socket
  std::size_t largestMessage = 256 << 10;  // bytes; a greater one ends the connection
};

class WebSocket {
 public:
  // "ws://host:port/path" or "wss://...". Returns at once. Ends with exactly one Closed, also when it never opened or
  // the address is none; a failure is told by an Error before.
  WebSocket(const std::string& address, std::shared_ptr<SocketEvents> events, WebSocketOptions options = {});
  // Closes it, in whatever state it is; what was sent before still goes out. The next one takes a queue of its own.
  ~WebSocket();

  // Kept until the socket is open, dropped after its end.
  void Send(std::string text);

 private:
  std::weak_ptr<detail::SocketSession> session_;
};

}  // namespace engine
