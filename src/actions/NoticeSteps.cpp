#include "actions/NoticeSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "foundation/DaruCache.h"
#include "session/GameController.h"
#include "session/GamePlayer.h"

namespace {

// Of a double that breaks a blockade; -1 for none.
int DoubleOf(int playerIndex) {
  const GamePlayer* player = TheGame().GetPlayerByIndex(playerIndex);
  if (!player) return -1;
  const auto [first, second] = player->DoubleDiceDealt;
  return first == second ? first : -1;
}

}  // namespace

ActionPtr ActionShowParcheesiNotif::Create(CenterNotifType type, int playerIndex, int killedIndex, int teamMateIndex) {
  return Step("ActionShowParcheesiNotif", {.leavesOnBoardReset = true}, [=](ComponentHolder& game) {
    using enum CenterNotifType;
    const bool isForOwnOnly = type == BLOCKADE_BREAK || type == REACH_HOME || type == KILL_TOKEN;
    if ((isForOwnOnly && playerIndex != TheGame().MyIndex()) || !DaruCache::ToolTipShowEnabled()) return;
    if (type == KILL_TOKEN) {  // told of the captured player, who has to be known
      if (killedIndex != -1) game.GetBoard()->ShowParcheesiNotifText(type, killedIndex, playerIndex);
      return;
    }
    game.GetBoard()->ShowParcheesiNotifText(type, playerIndex, killedIndex, teamMateIndex,
                                            type == BLOCKADE_BREAK ? DoubleOf(playerIndex) : -1);
  });
}
