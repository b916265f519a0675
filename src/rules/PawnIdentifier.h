#pragma once
#include "protocol/Wire.h"

// One pawn of one player.
struct PawnIdentifier {
  int UserIndex = 0;  // the player's seat
  int PawnId = 0;     // 0 to 3

  void Exchange(const Wire& wire) { wire({{"userIndex", UserIndex}, {"pawnId", PawnId}}); }
  bool operator==(const PawnIdentifier&) const = default;
};
