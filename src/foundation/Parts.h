#pragma once
// For views whose template may leave parts out.

#include <string>

#include "engine/Entity.h"
#include "engine/Routine.h"
#include "foundation/Telemetry.h"

template <class T>
void Show(const engine::Ref<T>& part, bool shown) {
  if (!part) return;
  if constexpr (std::is_same_v<T, engine::Entity>)
    part->SetActive(shown);
  else
    part->entity().SetActive(shown);
}

// Does its work as it goes: in a routine also when that is stopped on the way.
template <class F>
class Finally {
 public:
  explicit Finally(F function) : function_(std::move(function)) {}
  Finally(const Finally&) = delete;
  ~Finally() { function_(); }

 private:
  F function_;
};

// Shows a part for some seconds. To be started on who outlives the caller; it hides also when that stops it.
inline engine::Routine ShowFor(engine::Ref<engine::Entity> part, float seconds) {
  Show(part, true);
  const Finally hide([part] { Show(part, false); });
  co_await engine::Seconds(seconds);
}

// What is counted when something that should move is not there.
inline StatsRow MissingBeforeTween(std::string view, std::string operation, std::string part = "object") {
  return {.counter = "debug",
          .kingdom = "tween_failure",
          .phylum = std::move(view),
          .classs = std::move(operation),
          .family = std::move(part),
          .genus = "null"};
}
