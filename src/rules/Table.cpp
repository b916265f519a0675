#include "rules/Table.h"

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

// In a rush game two pawns of one player, else any two.
bool IsImpassable(const Table& table, int cell) {
  if (!IsRush(table.Board.Rule().rule)) return PawnsAt(table, cell) > 1;
  return std::any_of(table.begin(), table.end(), [cell](const GamePlayer* one) { return PawnsAt(*one, cell) > 1; });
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
  if (initialPos == -1) {
    if (!Board.Rule().IsNumberEligibleToActivatePawn(moveCount)) return false;
    initialPos = Board.GetStartPositionForIndex(userIdx) - 1;
    moveCount = 1;
  }
  for (int step = 1; step <= moveCount; ++step) {
    const int cell = GetPawnPosAfterMoveNew(userIdx, initialPos, step);
    if (cell < 0) return false;
    if (IsImpassable(*this, cell)) return true;
  }
  return false;
}
