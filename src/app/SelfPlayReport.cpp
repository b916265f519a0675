#include "app/SelfPlayReport.h"

#include <chrono>

#include "foundation/Clock.h"
#include "rules/SelfPlay.h"

int ReportSelfPlay(const Options& options) {
  const auto start = std::chrono::steady_clock::now();
  for (int i = 1; i <= options.selfPlay; ++i) {
    SelfPlayGame game{.Rule = options.rule, .Players = options.players};
    PlayByItself(game);
    if (!game.Fault.empty()) {
      fmt::print("game {}: {}\n", i, game.Fault);
      for (const std::string& message : game.LastMessages) fmt::print("  {}\n", message);
      return 1;
    }
    fmt::print("game {}: {} won after {} turns with {} captures in {}\n", i, game.Winner, game.Turns, game.Captures,
               Utils::FormatTwoTime(static_cast<std::int64_t>(game.Seconds)));
  }
  const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
  fmt::print("{:.1f} games a second\n", options.selfPlay / took.count());
  return 0;
}
