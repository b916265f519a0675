#pragma once
// Links by which the player opens the app, or comes back to it. The device tells them here.

#include <string>

#include "engine/Event.h"
#include "engine/World.h"

namespace engine {

struct LaunchIntent {
  std::string link;
  std::string appLink;  // what an app of a social network gives along
};

class Links : public System {
 public:
  // From the device. One from before the first frame has started the app.
  void Open(const LaunchIntent& intent);
  void TellDynamicLink(const std::string& link) { OnDynamicLink.Raise(link); }

  // What the player came with last; told once, so that his next way back does not repeat it.
  LaunchIntent TakeIntent() { return std::exchange(intent_, {}); }
  std::string TakeLink() { return std::exchange(intent_.link, {}); }  // and leaves the rest
  const std::string& LaunchLink() const { return launchLink_; }       // that of the start, if there was one
  Event<const std::string&> OnDeepLink;                               // those that came later
  Event<const std::string&> OnDynamicLink;                            // by way of the service that makes short links

 private:
  LaunchIntent intent_;
  std::string launchLink_;
};

}  // namespace engine
