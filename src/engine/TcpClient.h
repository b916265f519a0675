#pragma once
// Texts over one TCP connection, each ended by a byte of its own. What happens on it goes into the given queue.

#include <memory>
#include <string>

#include "engine/SocketEvents.h"

namespace engine {

namespace detail {
class SocketSession;
}

struct TcpOptions {
  char endMessageCode = 96;                // a grave accent ends every message, both ways
  char endConnectionCode = 4;              // and this byte the connection
  double patience = 30;                    // real seconds for the way to an open socket
  std::size_t largestMessage = 256 << 10;  // bytes; more without an end is a broken stream
};

class TcpClient {
 public:
  // Returns at once. Tells an Error when it can't connect. Otherwise an Opened with the peer's IP address, and at the
  // end of the connection a Closed.
  TcpClient(std::string host, int port, std::shared_ptr<SocketEvents> events, TcpOptions options = {});
  // Says goodbye and closes; what was sent before still goes out.
  ~TcpClient();

  // In ASCII, "?" for every other character, and without the two codes. Dropped while there is no connection.
  void SendMessage(const std::string& text);

 private:
  TcpOptions options_;
  std::weak_ptr<detail::SocketSession> session_;
};

}  // namespace engine
