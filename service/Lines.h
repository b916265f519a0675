#pragma once
// A port on which many clients talk at once. What they say waits for the next frame, so its answers are given on the
// main thread and in the world's own time.

#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Component.h"
#include "service/Peers.h"

namespace service {

// How texts stand on the wire.
struct Manner {
  void (*open)(peers::Wire& wire);
  std::string (*hear)(peers::Wire& wire);  // the next text
  std::string (*frame)(std::string_view text);
  std::string bye;
};
extern const Manner kWebSocket, kRouter;

class Lines : public engine::Component {
 public:
  int Port() const { return peer_.Port(); }
  int Connections() const { return peer_.Connections(); }  // so far
  void CloseAll();                                         // as a server that restarts
  std::function<std::string(std::string)> Alter;           // for tests: every text on its way out
  std::function<void(const std::string&)> Overhear;        // the same: every text that comes in

  // A client in this world, without a socket. Gives his line.
  int Connect(std::function<void(const std::string&)> listener);
  void Hear(int line, std::optional<std::string> text) {
    std::lock_guard lock(mutex_);
    heard_.push_back({line, std::move(text)});
  }

 protected:
  explicit Lines(const Manner& manner) : manner_(manner) {}

  virtual void OnText(int line, const std::string& text) = 0;
  virtual void OnLeft(int line) {}
  void Say(int line, std::string_view text);  // nothing when he has left
  void SayToAll(std::string_view text);
  void HangUp(int line);

  void OnFrame() override;

 private:
  struct Heard {
    int line;
    std::optional<std::string> text;  // none: he has left
  };

  void Listen(peers::Wire& wire);
  void Write(int line, const std::string& bytes);

  const Manner& manner_;
  std::map<int, std::function<void(const std::string&)>> neighbours_;  // their lines are below 0
  std::mutex mutex_;
  std::map<int, peers::Wire*> wires_;
  std::vector<Heard> heard_;
  peers::Peer peer_{[this](peers::Wire& wire) { Listen(wire); }};  // goes first: its threads use the rest
};

}  // namespace service
