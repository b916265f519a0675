#pragma once
// Goes through the whole app as a player with one finger does: to the lobby, into a game, to its result and back, and
// into the next one.

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "engine/Component.h"
#include "engine/Log.h"

class Board;
class PopupComponent;

// What a player would touch now in his turn, on the screen: a cell that is offered, a bubble that is open, a pawn that
// glows, or his dice.
std::optional<engine::Vec2> NextTouch(Board& board);

class Tour : public engine::Component {
 public:
  // One that the lobby offers: by its card there, and by the choices on the way, which are paths in their popup.
  struct Game {
    const char *name, *card;
    std::vector<const char*> choices;
    bool isForCoins = false;
  };
  static const std::vector<Game>& AllGames();

  static Tour& Begin(std::span<const Game> games);  // and quits the app at its end

  // It came to its end, and nobody has logged an error on the way.
  bool IsGood() const { return isOver_ && errors_ == 0; }

  // ---- Single parts of the way
  bool ClearWay();  // one touch at what has come by itself; false when nothing did
  engine::Routine SitDown(Game game);
  int Touches() const { return touches_; }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  using Way = std::function<engine::Ref<engine::Entity>()>;  // what he wants to touch; none while it can't be seen

  engine::Routine Walk(std::span<const Game> games);
  engine::Routine PlayToTheEnd();
  // Touches his way until he is there, at the latest after as long as anybody would try.
  engine::Routine GetTo(std::string place, std::function<bool()> isThere, Way way = {});
  engine::Routine Reach(engine::Ref<engine::Entity> wanted);

  void Count(engine::Log::Level level, const std::string& text);

  bool isOver_ = false;
  int errors_ = 0, touches_ = 0;
  engine::Ref<PopupComponent> inTheWay_;      // has come by itself
  std::map<std::string, std::size_t> tries_;  // to close each, which may open another
};
