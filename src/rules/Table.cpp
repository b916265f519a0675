#include "rules/Table.h"

namespace {

int AllPawnsAt(const Table& table, int cell) {
  int pawns = 0;
  if (cell >= 0)
    for (const GamePlayer* player : table) pawns += Table::PawnsAt(*player, cell);
  return pawns;
}

// In a rush game two pawns of one player, else any two.
bool IsImpassable(const Table& table, int cell) {
  if (!IsRush(table.Board.Rule().rule)) return AllPawnsAt(table, cell) > 1;
  return std::any_of(table.begin(), table.end(),
                     [cell](const GamePlayer* one) { return Table::PawnsAt(*one, cell) > 1; });
}

}  // namespace

int Table::PawnsAt(const GamePlayer& player, int cell) {
  return static_cast<int>(std::count_if(player.PawnPos().begin(), player.PawnPos().end(),
                                        [cell](const auto& pawn) { return pawn.second == cell; }));
}

int Table::GetPawnPosAfterMoveNew(int userIdx, int cell, int moveCount) const {
  const GamePlayer* player = GetUser(userIdx);
  return player ? Board.GetPawnPosAfterMoveNew(userIdx, cell, moveCount, player->CanEnterHouse(Board.Rule())) : -1;
}

bool Table::IsCellOccupied(int cell) const { return IsParchisiMode(Board.Rule().rule) && AllPawnsAt(*this, cell) > 0; }

bool Table::IsCellOccupiedByBlockade(int cell) const {
  return IsParchisiMode(Board.Rule().rule) && AllPawnsAt(*this, cell) > 1;
}

bool Table::IsCellOccupiedByOpponent(int userIdx, int cell) const {
  const GamePlayer* player = GetUser(userIdx);
  if (!player || cell < 0) return false;
  return std::any_of(begin(), end(), [&](const GamePlayer* other) {
    return other != player && !ArePartners(*other, *player) && PawnsAt(*other, cell) > 0;
  });
}

bool Table::IsCellBlockedByOpponent(int userIdx, int cell) const {
  return IsParchisiMode(Board.Rule().rule) && Board.IsLocationASafeZone(cell) &&
         IsCellOccupiedByOpponent(userIdx, cell);
}

bool Table::CheckIfAnyPairBlockingTheMove(int userIdx, int initialPos, int moveCount) const {
  return FindOnWay(userIdx, initialPos, moveCount, [this](int cell) { return IsImpassable(*this, cell); }) != -1;
}
