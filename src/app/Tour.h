#pragma once
// Goes through the whole app as a player with one finger does: to the lobby, into a game online, to its result and
// back, and into the next one.

#include <functional>
#include <optional>
#include <vector>

#include "engine/Component.h"
#include "engine/Log.h"

class Board;
class PopupComponent;

// What a player would touch now in his turn, on the screen: a bubble that is open, a pawn that glows, or his dice.
std::optional<engine::Vec2> NextTouch(Board& board);

class Tour : public engine::Component {
 public:
  static Tour& Begin();  // and quits the app at its end

  // It came to its end, and nobody has logged an error on the way.
  bool IsGood() const { return isOver_ && errors_ == 0; }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  // What he wants to touch, the best first; none while it can't be seen.
  using Way = std::vector<engine::Ref<engine::Entity> (*)()>;

  engine::Routine Walk();
  engine::Routine SitDown(Way players);  // online
  engine::Routine PlayToTheEnd();
  // Touches his way until he is there, at the latest after as long as anybody would try.
  engine::Routine GetTo(std::string place, std::function<bool()> isThere, Way way = {});
  bool ClearWay();  // true when something else lay above it

  void Count(engine::Log::Level level, const std::string& text);

  bool isOver_ = false;
  int errors_ = 0;
  engine::Ref<PopupComponent> inTheWay_;  // has come by itself
  std::size_t tries_ = 0;                 // to close it
};
