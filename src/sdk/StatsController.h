#pragma once
// Telemetry: rows that count what happens, each with up to five levels of classification.

#include <deque>
#include <string_view>

#include "engine/World.h"
#include "foundation/Telemetry.h"

struct StatsCounter : StatsRow {
  std::int64_t timestamp = 0;  // seconds
};

struct StatsOpen {
  std::string eevent;
  int duration = 0;
};

class StatsController : public engine::System {
 public:
  // Makes the one controller at the first call; rows that waited for it come first.
  static StatsController& GetSharedController();
  static StatsController* GetInstance();  // null until then

  void Count(const StatsRow& row);
  // The same, also before there is a controller: a hundred rows wait for it, further ones are lost.
  static void CountV2(const StatsRow& row);

  // A step that is told at once; the duration counts what the step needs.
  void Open(const std::string& event, int duration);
  static void OpenV2(const std::string& event, int duration);  // waits like CountV2

  bool IsStatsCapturingEnabled() const { return isEnabled_; }
  void EnableStatsCapturing() { isEnabled_ = true; }
  void DisableStatsCapturing() { isEnabled_ = false; }

  // What is waiting to be sent: the latest rows.
  const std::deque<StatsCounter>& Rows() const { return rows_; }
  const std::deque<StatsOpen>& Opens() const { return opens_; }

 private:
  bool isEnabled_ = true;
  std::deque<StatsCounter> rows_;
  std::deque<StatsOpen> opens_;
};
