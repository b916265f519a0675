#pragma once
// The connection to one service of the router: asked for until it answers, and from then on every two minutes.

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/Component.h"

class RouterService {
 public:
  // It is told of by a timer of its owner, unless it says that it has no use for it now.
  RouterService(engine::Component& owner, std::string_view service, std::function<bool()> isWanted = {})
      : owner_(owner), service_(service), isWanted_(std::move(isWanted)) {}

  void Reconnect();  // the router has been joined anew, or news were missed
  void OnAnswer();
  bool IsConnected() const { return isAnswered_; }

 private:
  void Join();
  void JoinAfter(double seconds);

  engine::Component& owner_;
  std::string_view service_;
  std::function<bool()> isWanted_;
  std::int64_t answeredAt_ = 0, askedAt_ = 0;  // ms since 1970
  bool isAnswered_ = false;
};
