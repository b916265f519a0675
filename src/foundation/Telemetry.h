#pragma once
// Counts what happens, from any place and at any time. Without the telemetry service nothing is counted.

#include <string>

#include "engine/Event.h"
#include "foundation/TextOrNumber.h"

struct StatsRow {
  std::string counter;
  int count = 0;
  TextOrNumber kingdom, phylum = "", classs = "", family = "", genus = "";
};

namespace Telemetry {

// How a truth is written in a row.
inline const char* Word(bool value) { return value ? "True" : "False"; }

// Only while the service exists.
void Count(const StatsRow& row);
// Also before; the service takes it once it is there.
void CountV2(const StatsRow& row);

// A step that is told at once, so that it is known how far players come. Like CountV2 it may come early.
void Open(const std::string& event, int duration = 1);

// The service, from above. Without it rows go nowhere.
struct Service {
  void (*count)(const StatsRow& row) = [](const StatsRow&) {};
  void (*countV2)(const StatsRow& row) = [](const StatsRow&) {};
  void (*open)(const std::string& event, int duration) = [](const std::string&, int) {};
};
void SetService(const Service& service);

}  // namespace Telemetry
