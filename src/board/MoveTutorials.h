#pragma once
// What the tutorials have to do with the choice of a move. They fill it in; without them these defaults hold.

#include <functional>

#include "engine/Math.h"
#include "engine/Service.h"

struct MoveTutorials : engine::System {
  // The scripted first game
  std::function<bool()> isFirstGameRunning = [] { return false; };
  std::function<bool()> highlightOnlyOneHomePawn = [] { return false; };  // that with the id 1
  std::function<bool()> makesMove = [] { return false; };                 // the first pawn's, for the player
  std::function<void()> setNextState = [] {};

  // The overlay on a Parchís board
  std::function<bool()> isShowing = [] { return false; };
  std::function<int()> state = [] { return 0; };
  std::function<void(int playerIndex, engine::Vec3 place)> onChoiceShown = [](int, engine::Vec3) {};

  // The one about the bubbles beside the cells
  struct PawnHints {
    bool wereShown = false, wereRemoved = false;
    int rolls = 0, clicks = 0, step = 0;
  };
  std::function<PawnHints()> pawnHints = [] { return PawnHints(); };
  std::function<void()> incrementPawnClicks = [] {};
  std::function<void(int playerIndex, bool show, const char* reason)> showPawnHints = [](int, bool, auto) {};
};

inline MoveTutorials& AskTutorials() { return engine::The<MoveTutorials>(); }
