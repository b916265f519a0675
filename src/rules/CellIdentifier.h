#pragma once
#include "protocol/Wire.h"

// A cell of the board as one player's pawns reach it: -1 is that player's base, -2 their home.
struct CellIdentifier {
  int UserIndex = 0;  // the player's seat
  int CellId = 0;     // a board position

  void Exchange(const Wire& wire) { wire({{"userIdx", UserIndex}, {"cellId", CellId}}); }
  bool operator==(const CellIdentifier&) const = default;
};
