#include "rules/Table.h"

#include <bitset>

namespace {

int PawnsAt(const GamePlayer& player, int cell) {
  return static_cast<int>(std::count_if(player.PawnPos().begin(), player.PawnPos().end(),
                                        [cell](const auto& pawn) { return pawn.second == cell; }));
}

int PawnsAt(const Table& table, int cell) {
  int pawns = 0;
  if (cell >= 0)
    for (const GamePlayer* player : table) pawns += PawnsAt(*player, cell);
  return pawns;
}

using Cells = std::bitset<128>;

// Where nobody passes: cells with two pawns, in a rush game of one player.
Cells GetBlockades(const Table& table) {
  Cells taken, blockades;
  for (const GamePlayer* player : table) {
    if (IsRush(table.Board.Rule().rule)) taken.reset();
    for (const auto& [pawnId, cell] : player->PawnPos()) {
      if (cell < 0 || cell >= static_cast<int>(taken.size())) continue;
      if (taken[cell]) blockades.set(cell);
      taken.set(cell);
    }
  }
  return blockades;
}

}  // namespace

int Table::GetPawnPosAfterMoveNew(int userIdx, int cell, int moveCount) const {
  const GamePlayer* player = GetUser(userIdx);
  return player ? Board.GetPawnPosAfterMoveNew(userIdx, cell, moveCount, player->CanEnterHouse(Board.Rule())) : -1;
}

bool Table::IsCellOccupied(int cell) const { return IsParchisiMode(Board.Rule().rule) && PawnsAt(*this, cell) > 0; }

bool Table::IsCellOccupiedByBlockade(int cell) const {
  return IsParchisiMode(Board.Rule().rule) && PawnsAt(*this, cell) > 1;
}

bool Table::IsCellOccupiedByOpponent(int userIdx, int cell) const {
  const GamePlayer* player = GetUser(userIdx);
  if (!player || cell < 0) return false;
  return std::any_of(begin(), end(), [&](const GamePlayer* other) {
    const bool isPartner = IsTeamGame && other->TeamId == player->TeamId;
    return other != player && !isPartner && PawnsAt(*other, cell) > 0;
  });
}

bool Table::IsCellBlockedByOpponent(int userIdx, int cell) const {
  return IsParchisiMode(Board.Rule().rule) && Board.IsLocationASafeZone(cell) &&
         IsCellOccupiedByOpponent(userIdx, cell);
}

bool Table::CheckIfAnyPairBlockingTheMove(int userIdx, int initialPos, int moveCount) const {
  const GamePlayer* player = GetUser(userIdx);
  const Cells blockades = GetBlockades(*this);
  if (!player || blockades.none()) return false;
  if (initialPos == -1) {
    if (!Board.Rule().IsNumberEligibleToActivatePawn(moveCount)) return false;
    initialPos = Board.GetStartPositionForIndex(userIdx) - 1;
    moveCount = 1;
  }
  const bool canEnterHouse = player->CanEnterHouse(Board.Rule());
  for (int step = 1; step <= moveCount; ++step) {
    const int cell = Board.GetPawnPosAfterMoveNew(userIdx, initialPos, step, canEnterHouse);
    if (cell < 0) return false;
    if (blockades.test(cell)) return true;
  }
  return false;
}
