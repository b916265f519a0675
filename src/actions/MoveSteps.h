#pragma once
// Steps that show pawns on their way.

#include <cstdint>
#include <vector>

#include "actions/IAction.h"
#include "protocol/RoomStateMessages.h"

// One answer of the server, from the first cell of the first pawn to the turn that follows.
namespace ActionPawnMovement {
struct Move {
  std::vector<PawnProgressInfo> PawnProgressList;
  std::vector<CaptureMetaInfo> CaptureMetaList;
  bool EndsGame = false;  // a result is to be shown after it
  int CurrentPlayerIndex = -1, NextIndex = -1;
  bool CanReset = false;  // the same player may move again in this turn
  bool HasBrokenBlockade = false, BlockedWithTeamMate = false;
  bool AutoPlay = false;  // several pawns moved by the server
  bool FromDiceAck = false;
  std::int64_t TurnTimer = 0;  // ms; that of the running game goes before it
};
ActionPtr Create(Move move);
}  // namespace ActionPawnMovement

// Every pawn at once to its cell in the model.
namespace ActionRefreshPawnPos {
ActionPtr Create();
}
