#pragma once
// What the moves of a pawn lead to, by the pawns that stand on the board.

#include <vector>

#include "rules/CellIdentifierWithMove.h"

class Board;
class DaruCell;
class Pawn;

// Another player's, who is no partner.
bool IsOpponent(const Pawn& pawn, int playerIndex);

// By each of its dice and by both together, the shortest way first. With `restingOnly` the cells where it captures, is
// safe or comes home. `dice` are those of the throw; the pawn may be able to begin with one of them only.
std::vector<CellIdentifierWithMove> GetPossibleFinalPositions(const Board& board, const PawnIdentifier& mover,
                                                              const std::vector<int>& pawnValues,
                                                              const std::vector<int>& dice, bool restingOnly);
