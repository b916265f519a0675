#include "foundation/Clock.h"

#include "engine/Service.h"
#include "foundation/Constants.h"
#include "foundation/Texts.h"

namespace Utils {

namespace {

struct ServerClock : engine::System {
  std::int64_t ahead = 0;  // of the device's, in ms
};

}  // namespace

std::int64_t MillisecondsAfter(std::int64_t moment, std::int64_t milliseconds) {
  std::int64_t sum = 0;
  if (!__builtin_add_overflow(moment, milliseconds, &sum)) return sum;
  using Limits = std::numeric_limits<std::int64_t>;
  return milliseconds > 0 ? Limits::max() : Limits::min();
}

std::int64_t ServerNow() { return MillisecondsFromNow(engine::The<ServerClock>().ahead); }
std::int64_t ServerDay() { return ServerNow() / TIME_IN_MILLISECONDS::DAY; }
void SetServerTime(std::int64_t now) { engine::The<ServerClock>().ahead = now >= 1 ? now - MillisecondsNow() : 0; }
std::int64_t ByDeviceClock(std::int64_t serverTime) {
  return MillisecondsAfter(serverTime, -engine::The<ServerClock>().ahead);
}

engine::DateTime Today() {
  const engine::DateTime now = engine::Time::LocalNow();
  return {now.year, now.month, now.day};
}

std::string FormatTwoTime(std::int64_t seconds, bool forceSeconds) {
  using namespace TIME_IN_SECONDS;
  const std::int64_t days = seconds / DAY;
  const std::int64_t hours = seconds % DAY / HOUR;
  const std::int64_t minutes = seconds % HOUR / MINUTE;

  std::string text;
  if (days > 0) text += fmt::format("{}d ", days);
  if (days > 0 || hours > 0) text += fmt::format("{}h ", hours);
  if (days <= 0 && (hours > 0 || minutes > 0)) text += fmt::format("{}m ", minutes);
  if (forceSeconds || (days <= 0 && hours < 1)) text += fmt::format("{}s", seconds % MINUTE);
  return text;
}

std::string TimeLeft(std::int64_t milliseconds, bool forceSeconds) {
  return std::string(Trim(FormatTwoTime(std::max<std::int64_t>(milliseconds, 0) / 1000, forceSeconds)));
}

engine::Routine DelayedCall(float durationInSeconds, std::function<void()> action) {
  co_await engine::Seconds(durationInSeconds);
  action();
}

}  // namespace Utils
