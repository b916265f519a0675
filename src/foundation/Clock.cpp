#include "foundation/Clock.h"

#include "foundation/Constants.h"

namespace Utils {

std::int64_t MillisecondsFromNow(std::int64_t milliseconds) {
  const std::int64_t now = MillisecondsNow();
  return now + std::min(milliseconds, std::numeric_limits<std::int64_t>::max() - now);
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

engine::Routine DelayedCall(float durationInSeconds, std::function<void()> action) {
  co_await engine::Seconds(durationInSeconds);
  action();
}

}  // namespace Utils
