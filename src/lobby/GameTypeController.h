#pragma once
// Which games the lobby is about. Other features go by it, too.

#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

class GameTypeController : public AbstractController<GameTypeController> {
 public:
  enum class GameViewType { DARU, PARCHEESI };
  GameViewType GetGameType() const { return gameType_; }
  void SetGameType(GameViewType type) { gameType_ = type; }
  bool GameTypeIsDaru() const { return gameType_ == GameViewType::DARU; }
  // Of the games that its cards lead into; the choice of a game settles NONE.
  ::RuleType RuleType() const { return GameTypeIsDaru() ? ::RuleType::NONE : ::RuleType::PARCHEESI; }

 private:
  GameViewType gameType_ = GameViewType::PARCHEESI;
};
