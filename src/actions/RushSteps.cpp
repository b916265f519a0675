#include "actions/RushSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/BoardQuestions.h"
#include "board/ComponentHolder.h"
#include "board/Pawn.h"
#include "board/PlayerComponent.h"

ActionPtr ActionUpdateAllScores::Create(bool animate, bool isQueueable) {
  return Step("ActionUpdateAllScores", {.isQueueable = isQueueable}, [] {});
}

ActionPtr ActionUpdateAllRanks::Create(bool isQueueable) {
  return Step("ActionUpdateAllRanks", {.isQueueable = isQueueable}, [] {});
}

ActionPtr ActionShowExtraValue::Create(int userIndex, int extraValue) {
  return Queued("ActionShowExtraValue", [=](ComponentHolder& game) {
    Board& board = *game.GetBoard();
    if (engine::Ref<PlayerComponent> seat = board.GetPlayerComponent(userIndex)) seat->ShowExtraValue(extraValue);
    if (userIndex == AskGame().myIndex() && !AskGame().isFirstBotRoom()) board.m_extraMoveAnims->PlayAnim(extraValue);
  });
}
