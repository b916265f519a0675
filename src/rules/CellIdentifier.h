#pragma once
#include "protocol/Wire.h"

// A cell of the board as one player counts.
struct CellIdentifier {
  int UserIndex = 0;  // the player's seat
  int CellId = 0;     // a board position

  void Exchange(const Wire& wire) { wire({{"userIdx", UserIndex}, {"cellId", CellId}}); }
  bool operator==(const CellIdentifier&) const = default;
};
