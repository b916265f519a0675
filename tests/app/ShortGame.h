#pragma once
// A game on the servers in small that is played to its end, and soon.

#include "app/Tour.h"
#include "board/Board.h"
#include "config/ConfigurationController.h"
#include "engine/Touch.h"
#include "foundation/Questions.h"
#include "rules/BoardGeometry.h"
#include "rules/GameRule.h"
#include "session/GameController.h"

// One pawn wins, and the first of each player stands so many cells before the end; each other one two further away.
inline void StartNearHome(int cells) {
  Ask().gameRule = [cells](RuleType type) {
    static GameRule rule;
    rule = *ConfigurationController::Instance().GameRulesConfiguration().Find(type);
    rule.PawnsCompleteForWin = 1;
    const BoardGeometry board(rule);
    for (int seat = 0; seat < std::ssize(rule.StartPosition); ++seat)
      for (int pawn = 0; pawn < 4; ++pawn)
        rule.StartPosition[seat].myList[pawn] =
            board.ConvertLocalToGlobalPosition(seat, board.FinishProgress() - cells - 2 * pawn);
    return &rule;
  };
}

// Touches what is to be touched next; true once the game is over.
inline bool PlayOn() {
  if (const auto at = NextTouch(*engine::FindObject<Board>())) engine::Touch::Tap(*at);
  return GameController::Instance().Game()->IsGameOver;
}
