#include "engine/Animated.h"

#include "engine/Log.h"
#include "engine/Time.h"

namespace engine {
namespace {

std::vector<Ref<Animated>>& AllAnimated() {
  static std::vector<Ref<Animated>> all;
  return all;
}

}  // namespace

double Animated::Now() const { return unscaled_ ? Time::Real() : Time::Now(); }
void Animated::BeginNow() { seen_ = Now(); }

void Animated::Join() {
  isJoined_ = true;
  BeginNow();
  AllAnimated().push_back(this);
}

void Animated::Leave() {
  isJoined_ = false;
  std::erase(AllAnimated(), Ref<Animated>(this));
}

void Animated::AdvanceAll() {
  for (const Ref<Animated>& one : std::vector(AllAnimated())) {
    if (!one || !one->isJoined_) continue;
    double passed = one->Now() - one->seen_;
    one->BeginNow();
    try {
      one->Advance(passed * static_cast<double>(one->speed_));
    } catch (...) {
      Log::Exception("animation");
    }
  }
}

}  // namespace engine
