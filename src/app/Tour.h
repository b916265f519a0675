#pragma once
// Goes through the whole app as a player with one finger does: to the lobby, into a game online, to its result and
// back, and into the next one.

#include <optional>

#include "engine/Component.h"
#include "engine/Log.h"

class Board;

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
  engine::Routine Walk();
  engine::Routine JoinOnline(engine::Ref<engine::Entity> (*players)());
  engine::Routine PlayGame();
  // As soon as it can be seen.
  engine::Routine Touch(std::string what, engine::Ref<engine::Entity> (*find)());
  // At the latest after as many seconds as anybody would wait.
  engine::Routine WaitFor(std::string what, std::function<bool()> isThere, double seconds);
  void Count(engine::Log::Level level, const std::string& text);

  bool isOver_ = false;
  int errors_ = 0;
};
