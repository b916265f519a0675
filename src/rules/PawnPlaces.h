#pragma once
// Where a pawn is that stands on no cell.

constexpr int kBase = -1;  // not yet on the way
constexpr int kHome = -2;  // has arrived
constexpr int kPawns = 4;  // of each player
