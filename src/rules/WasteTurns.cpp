#include "rules/RoomRules.h"

namespace RoomRules {

bool IsWasteTurn_Parcheesi(const LocalGameState& game, int index, bool currentPriorityOnly) {
  const LocalGamePlayer* player = game.GetUser(index);
  const LocalGamePlayer* owner = GetPlayerToMove(game, index);
  if (!player || !owner || player->SixRolledCount() >= WASTE_TURN_COUNT) return true;
  const std::vector<LocalMoveObject> moves =
      currentPriorityOnly ? player->GetHighestPriorityMoves() : player->GetAllAvailableMoves();
  if (moves.empty()) return true;
  const PossibleMoves possible(game, owner->Index);
  for (const LocalMoveObject& move : moves)
    for (const auto& [pawnId, cell] : owner->PawnPos())
      if (possible.IsValid(pawnId, move.MoveCount) && !IsPawnBlocked(game, owner->Index, pawnId, moves)) return false;
  return true;
}

bool IsWasteTurn(const LocalGameState& game, int index) {
  const LocalGamePlayer* player = game.GetUser(index);
  const LocalGamePlayer* owner = GetPlayerToMove(game, index);
  if (!player || !owner || player->SixRolledCount() >= WASTE_TURN_COUNT) return true;
  const int die = player->GetPendingDiceRollVal();
  return die < 1 || std::none_of(
                        owner->PawnPos().begin(), owner->PawnPos().end(),
                        [&](const auto& pawn) { return IsValidMove(game, owner->Index, pawn.first, die); });
}

void DiscardUnplayableMoves(LocalGameState& game, int index) {
  LocalGamePlayer* player = game.GetUser(index);
  while (player && player->HasBonusMoves() && IsWasteTurn_Parcheesi(game, index, true) &&
         !IsWasteTurn_Parcheesi(game, index, false))
    player->DiscardAllMovesOfPriority(player->GetHighestAvailablePriority());
}

}  // namespace RoomRules
