#include "engine/Analytics.h"

#include "engine/Log.h"

namespace engine {
namespace {

// Logs what would be sent.
class DesktopAnalytics : public Analytics {
 public:
  void SetCollecting(bool on) override { isCollecting_ = on; }
  void LogEvent(const std::string& name, const AnalyticsParameters& parameters) override {
    if (!isCollecting_) return;
    std::string line = "analytics: " + name;
    for (const AnalyticsParameter& one : parameters)
      std::visit([&](const auto& value) { line += fmt::format(" {}={}", one.name, value); }, one.value);
    Log::Write(Log::Level::Trace, line);
  }

 private:
  bool isCollecting_ = false;
};

}  // namespace

std::unique_ptr<Analytics> Analytics::Desktop() { return std::make_unique<DesktopAnalytics>(); }

}  // namespace engine
