#pragma once
// What the session asks of the table on the screen, and tells it at once instead of by a step. Without a table these
// defaults hold.

#include <functional>
#include <string>
#include <vector>

#include "engine/Service.h"

struct TableQuestions : engine::System {
  // Where the pawn is drawn, which may still be behind the model; -1 also without one.
  std::function<int(int playerIndex, int pawnId)> pawnCell = [](int, int) { return -1; };
  // The players whose pawns block that cell.
  std::function<std::vector<int>(int cell)> blockers = [](int) { return std::vector<int>(); };
  std::function<bool(int playerIndex)> isAutoBot = [](int) { return false; };  // the server plays for that seat
  // A pawn that still has a second part of its move to go; goes on with it.
  std::function<bool(int playerIndex, int pawnId)> hasCompositeMove = [](int, int) { return false; };
  std::function<void(int playerIndex, int pawnId)> continueCompositeMove = [](int, int) {};

  std::function<void()> refreshBlockades = [] {};
  std::function<void(bool show)> toggleBlockades = [](bool) {};
  std::function<void(int playerIndex)> disableDiceOverlay = [](int) {};
  std::function<void(int playerIndex)> resetReRollButton = [](int) {};
  std::function<void()> resetPowerUps = [] {};
  std::function<void(bool isAsked, const std::string& pid)> showRematchState = [](bool, auto&) {};  // on the result
};

inline TableQuestions& AskTable() { return engine::The<TableQuestions>(); }
