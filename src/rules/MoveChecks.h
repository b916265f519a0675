#pragma once
// What the client tells about a move before the server decides: whether a pawn could make it, and who stands in its
// way. `cell` is where the pawn stands, -1 in its base.

#include <vector>

#include "foundation/FixedMap.h"
#include "rules/Table.h"

namespace MoveChecks {

bool CanMovePawn(const Table& table, int userIdx, int cell, int moveCount);
bool IsMoveValidToTakePawnOutside(const Table& table, int userIdx, int moveCount);

struct Blockade {
  int Cell = -1;             // -1 when the way is free
  std::vector<int> Players;  // one entry for each pawn that closes it
};
// The first one on the way.
Blockade GetPairInfoBlockingMove(const Table& table, int userIdx, int cell, int moveCount);
// The opponents on a safe cell, each with the first of his pawns there; in the Spanish game, too.
tsl::ordered_map<int, int> GetSafeInfoForBlocked(const Table& table, int userIdx, int cell);

}  // namespace MoveChecks
