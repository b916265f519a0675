#include "engine/Links.h"

#include "engine/Routine.h"
#include "engine/Service.h"
#include "engine/Time.h"

namespace engine {

void Links::Open(const LaunchIntent& intent) {
  intent_ = intent;
  if (Time::Frame() == 0) {
    launchLink_ = intent.link;
  } else if (!intent.link.empty()) {
    Post([link = intent.link] { The<Links>().OnDeepLink.Raise(link); });
  }
}

}  // namespace engine
