#include "foundation/Clock.h"
#include "rules/RoomRules.h"
#include "rules/RoomTelemetry.h"

namespace RoomRules {

namespace {

// Predicted points rank behind those that the server has told.
constexpr std::int64_t kPredictedScoreDelay = 9'999'999'999'999;  // ms

void EarnBonus(const LocalGameState& game, LocalGamePlayer& owner, LocalGamePlayer& mover, int moves) {
  if (game.IsParchisiMode())
    owner.AddExtraMoves(moves);
  else
    mover.IncrementQueuedTurnsCount(1);
}

void EarnScore(const LocalGameState& game, LocalGamePlayer& mover, int points, bool isPredicted) {
  if (!game.IsRush()) return;
  mover.IncrementGameScore(points);
  mover.LastScoreUpdatedTime = Utils::MillisecondsNow() + (isPredicted ? kPredictedScoreDelay : 0);
}

void ApplyMove(LocalGameState& game, LocalGamePlayer& owner, LocalGamePlayer& mover, int pawnId, int moveCount) {
  const GameRule& rule = game.GetGameRule();
  const int from = owner.GetCellIndex(pawnId);
  const int to = game.GetTable().GetPawnPosAfterMoveNew(owner.Index, from, moveCount);
  const bool opensPair = from >= 0 && MustBreakPair(game, owner.Index, owner.GetHighestPriorityMoves());
  const int heldBack = opensPair ? owner.GetPairedPawn(pawnId) : -1;

  PawnProgressInfo progress;
  progress.PawnId = pawnId;
  progress.UserIndex = owner.Index;
  progress.FinalPos = game.Board.GetChangePosition(to);
  progress.MovementArray = GenerateMovementArray(game.Board, owner.Index, from, to);
  const bool isNumbered = game.IsParchisiMode();
  progress.MoveNo = isNumbered ? game.PawnMoveNo : -1;
  progress.MoveIndex = isNumbered ? owner.GetMoveIndexFromValue(moveCount, owner.GetHighestAvailablePriority()) : -1;
  game.TurnMetaData.PawnProgressDetails.push_back(std::move(progress));

  owner.UpdatePawnPostion(pawnId, to);
  ++game.PawnMoveNo;
  if (to == -2) {
    EarnBonus(game, owner, mover, rule.HomeMoves);
    EarnScore(game, mover, rule.HomeScore, false);
    if (!game.IsParchisiMode() && !owner.IsABot())
      RoomTelemetry::LogGameEnd(game, owner, "home", owner.NumberOfCompletedPawns());
  } else if (CheckAndCaptureOtherPawnsAtLocation(game, owner.Index, to)) {
    EarnBonus(game, owner, mover, rule.KillMoves);
    mover.IncrementPawnCaptured();
    if (from != -1) EarnScore(game, mover, rule.KillScore, game.SimulationRoom);
  }
  if (heldBack != -1) owner.BlockPawnForMoves(heldBack, 1);
}

}  // namespace

// ---- Legality

bool IsValidMove(const LocalGameState& game, int index, int pawnId, int moveCount) {
  const LocalGamePlayer* owner = game.GetUser(index);
  return owner && owner->PawnPos().contains(pawnId) &&
         game.GetTable().GetPawnPosAfterMoveNew(index, owner->GetCellIndex(pawnId), moveCount) != -1;
}

bool CanMovePawn(const LocalGameState& game, int userIdx, int pawnId, int moveCount) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  if (!player || !player->PawnPos().contains(pawnId)) return false;
  const LocalGamePlayer& owner = *player;
  const GameRule& rule = game.GetGameRule();
  const Table table = game.GetTable();
  const int from = owner.GetCellIndex(pawnId), to = table.GetPawnPosAfterMoveNew(userIdx, from, moveCount);
  if (to == -1) return false;
  if (rule.PairCreatesBlock && table.CheckIfAnyPairBlockingTheMove(userIdx, from, moveCount)) return false;
  if (from == -1 || !game.IsParchisiMode()) return true;

  if (table.IsCellBlockedByOpponent(userIdx, to)) return false;
  // What can bring a pawn out is not for those on the board.
  if (owner.NumberOfInactivePawns() > 0 && rule.IsNumberEligibleToActivatePawn(moveCount) &&
      !table.CheckIfAnyPairBlockingTheMove(userIdx, -1, moveCount))
    return false;
  return !MustBreakPair(game, userIdx, owner.GetHighestPriorityMoves()) || GetPairedPawns(game, userIdx).contains(from);
}

bool IsPawnBlocked(const LocalGameState& game, int userIdx, int pawnId) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  return player && player->IsPawnBlocked(pawnId) &&
         IsPawnBlocked(game, userIdx, pawnId, player->GetHighestPriorityMoves());
}

bool IsPawnBlocked(const LocalGameState& game, int userIdx, int pawnId, const std::vector<LocalMoveObject>& moves) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  if (!player || !player->IsPawnBlocked(pawnId)) return false;
  if (!game.IsParchisiMode() || moves.empty()) return true;
  for (const LocalMoveObject& move : moves)
    for (const auto& [other, cell] : player->PawnPos())
      if (other != pawnId && CanMovePawn(game, userIdx, other, move.MoveCount)) return true;
  return false;
}

bool IsValidMoveNew(const LocalGameState& game, int index, int pawnId, int moveCount, int playingIndex) {
  return !IsPawnBlocked(game, playingIndex == -1 ? index : playingIndex, pawnId) &&
         CanMovePawn(game, index, pawnId, moveCount);
}

// ---- Moving

bool MovePawn(LocalGameState& game, int index, int pawnId, int moveCount, int playingIndex) {
  LocalGamePlayer* owner = game.GetUser(index);
  LocalGamePlayer* mover = playingIndex == -1 ? owner : game.GetUser(playingIndex);
  if (!owner || !mover) return false;
  const bool isValid = IsValidMoveNew(game, index, pawnId, moveCount, playingIndex);
  if (isValid) ApplyMove(game, *owner, *mover, pawnId, moveCount);
  // Also after a refused move
  const GameRule& rule = game.GetGameRule();
  const bool earnsRoll = game.IsParchisiMode() ? rule.ShouldGetOneMoreRoll(owner->PrevDiceRollValue)
                                               : rule.ShouldGetOneMoreRoll(moveCount);
  if (!earnsRoll) mover->ResetSixCount();
  return isValid;
}

std::optional<LocalMoveObject> GetMoveObjFromIndex(const LocalGameState& game, int userIdx, int moveIndex) {
  const LocalGamePlayer* player = game.GetUser(userIdx);
  if (!player || moveIndex < 0) return {};
  const std::vector<LocalMoveObject> moves = player->GetAllMovesOfPriority(player->GetHighestAvailablePriority(), true);
  if (moveIndex >= static_cast<int>(moves.size()) || moves[moveIndex].MoveCount <= 0) return {};
  return moves[moveIndex];
}

const LocalGamePlayer* GetPlayerToMove(const LocalGameState& game, int index) {
  const LocalGamePlayer* player = game.GetUser(index);
  if (!player || !player->SelfGameCompleted) return player;
  const Team* team = game.IsTeamGame() ? game.GetTeam(*player) : nullptr;
  if (!team) return nullptr;
  for (const std::string& pid : team->TeamMembers())
    if (const LocalGamePlayer* partner = game.GetPlayerById(pid); partner && !partner->SelfGameCompleted)
      return partner;
  return nullptr;
}

MoveCells ProcessMoveQueryPacket(const LocalGameState& game, int index, const std::vector<int>& moveQueryList) {
  constexpr int kNoCell = -999;
  const LocalGamePlayer* asking = game.GetUser(index);
  if (!asking) return {};
  std::vector<const LocalGamePlayer*> players;
  if (const Team* team = game.CanMoveTeammatePawns(index) ? game.GetTeam(*asking) : nullptr) {
    for (const std::string& pid : team->TeamMembers())
      if (const LocalGamePlayer* member = game.GetPlayerById(pid)) players.push_back(member);
  } else {
    players.push_back(asking);
  }

  MoveCells cells;
  const Table table = game.GetTable();
  for (int moveCount : moveQueryList) {
    if (cells.contains(moveCount)) continue;
    std::vector<CellIdentifier>& reached = cells[moveCount];
    for (const LocalGamePlayer* player : players)
      for (const auto& [pawnId, cell] : player->PawnPos()) {
        const int to = table.GetPawnPosAfterMoveNew(player->Index, cell, moveCount);
        reached.push_back({player->Index, to == -1 ? kNoCell : game.Board.GetChangePosition(to)});
      }
  }
  return cells;
}

}  // namespace RoomRules
