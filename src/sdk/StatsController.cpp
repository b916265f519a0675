#include "sdk/StatsController.h"

#include "engine/Service.h"
#include "engine/Unicode.h"
#include "foundation/Clock.h"

using engine::The;

namespace {

constexpr std::size_t kCacheLimit = 100, kRowLimit = 10'000;
constexpr int kColumnLength = 50;                            // characters
constexpr std::string_view kInvalidCharacters = "\n\r|,\"";  // they separate rows and fields

struct Cache : engine::System {
  std::vector<StatsRow> rows;
  std::vector<StatsOpen> opens;
};

void Separate(std::string& value) {
  std::erase_if(value, [](char c) { return kInvalidCharacters.find(c) != std::string_view::npos; });
}

// Cut first, so that what is left may be shorter.
void Clean(std::string& value) {
  value = engine::Unicode::Cut(value, kColumnLength);
  Separate(value);
}

}  // namespace

StatsController* StatsController::GetInstance() {
  return engine::World::Exists() ? engine::World::Current().Find<StatsController>() : nullptr;
}

StatsController& StatsController::GetSharedController() {
  if (StatsController* made = GetInstance()) return *made;
  StatsController& controller = The<StatsController>();
  for (const StatsRow& row : std::exchange(The<Cache>().rows, {})) controller.Count(row);
  for (const StatsOpen& open : std::exchange(The<Cache>().opens, {})) controller.Open(open.eevent, open.duration);
  return controller;
}

void StatsController::Count(const StatsRow& row) {
  if (!isEnabled_) return;
  StatsCounter counter{row, Utils::SecondsNow()};
  for (std::string StatsRow::*field : {&StatsRow::counter, &StatsRow::kingdom, &StatsRow::phylum, &StatsRow::classs,
                                       &StatsRow::family, &StatsRow::genus})
    Clean(counter.*field);
  rows_.push_back(std::move(counter));
  if (rows_.size() > kRowLimit) rows_.pop_front();
}

void StatsController::CountV2(const StatsRow& row) {
  if (StatsController* controller = GetInstance()) return controller->Count(row);
  if (!engine::World::Exists()) return;
  std::vector<StatsRow>& waiting = The<Cache>().rows;
  if (waiting.size() < kCacheLimit) waiting.push_back(row);
}

void StatsController::Open(const std::string& event, int duration) {
  if (!isEnabled_) return;
  std::string cleaned = event;
  Separate(cleaned);
  opens_.push_back({std::move(cleaned), duration});
  if (opens_.size() > kRowLimit) opens_.pop_front();
}

void StatsController::OpenV2(const std::string& event, int duration) {
  if (StatsController* controller = GetInstance()) return controller->Open(event, duration);
  if (!engine::World::Exists()) return;
  std::vector<StatsOpen>& waiting = The<Cache>().opens;
  if (waiting.size() < kCacheLimit) waiting.push_back({event, duration});
}
