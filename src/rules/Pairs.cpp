#include "rules/RoomRules.h"

namespace RoomRules {

OrderedMap<int, std::vector<int>> GetPairedPawns(const LocalGameState& game, int userIdx) {
  OrderedMap<int, std::vector<int>> cells;
  const LocalGamePlayer* player = game.GetUser(userIdx);
  if (!player) return cells;
  for (const auto& [pawnId, cell] : player->PawnPos())
    if (cell >= 0) cells[cell].push_back(pawnId);
  const Table table = game.GetTable();
  for (const GamePlayer* partner : table) {
    if (partner == player || !table.ArePartners(*partner, *player)) continue;
    for (const auto& [pawnId, cell] : partner->PawnPos())
      if (auto own = cells.find(cell); own != cells.end()) own.value().push_back(pawnId);
  }
  OrderedMap<int, std::vector<int>> pairs;
  for (const auto& [cell, pawnIds] : cells)
    if (pawnIds.size() > 1) pairs.emplace(cell, pawnIds);
  return pairs;
}

OrderedMap<int, std::vector<int>> GetPairsToBreak(const LocalGameState& game, int userIdx) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  if (!player || !(player->HasDouble() || player->HasBonusMoves())) return {};  // of most rolls, told without a list
  return GetPairsToBreak(game, userIdx, player->GetHighestPriorityMoves());
}

OrderedMap<int, std::vector<int>> GetPairsToBreak(const LocalGameState& game, int userIdx,
                                                  const std::vector<LocalMoveObject>& diceRolls) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  const GameRule& rule = game.GetGameRule();
  if (!player || !game.IsParchisiMode() || !rule.PairCreatesBlock || diceRolls.size() != 2) return {};
  const auto& [first, second] = std::tie(diceRolls[0], diceRolls[1]);
  const int die = first.MoveCount;
  if (second.MoveCount != die || !first.Available || !second.Available || first.Priority == MovePriority::FIRST)
    return {};
  const Table table = game.GetTable();
  // Such a double brings pawns out instead.
  if (rule.IsNumberEligibleToActivatePawn(die) && player->NumberOfInactivePawns() > 0 &&
      !table.CheckIfAnyPairBlockingTheMove(userIdx, -1, die))
    return {};
  OrderedMap<int, std::vector<int>> pairs = GetPairedPawns(game, userIdx);
  const bool canBreak = std::any_of(pairs.begin(), pairs.end(), [&](const auto& pair) {
    const int cell = pair.first, local = game.Board.GetLocalProgressForPawn(userIdx, cell) + die;
    return local <= game.Board.FinishProgress() && !table.CheckIfAnyPairBlockingTheMove(userIdx, cell, die) &&
           !table.IsCellBlockedByOpponent(userIdx, game.Board.ConvertLocalToGlobalPosition(userIdx, local));
  });
  return canBreak ? pairs : OrderedMap<int, std::vector<int>>();
}

bool MustBreakPair(const LocalGameState& game, int userIdx, const std::vector<LocalMoveObject>& diceRolls) {
  return !GetPairsToBreak(game, userIdx, diceRolls).empty();
}

}  // namespace RoomRules
