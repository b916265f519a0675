#include "board/PawnManager.h"

#include "board/Board.h"
#include "board/DaruCell.h"
#include "board/Pawn.h"

using engine::Ref;

COMPONENT(PawnManager)

// ---- Finding

PawnManager::Pawns PawnManager::GetAllPawnsByPid(const std::string& pid) const {
  auto found = pidPawnsMap_.find(pid);
  return found == pidPawnsMap_.end() ? Pawns() : found->second;
}

PawnManager::Pawns PawnManager::GetAllPawnsByIndex(int playerIndex) const {
  auto found = idPawnsMap_.find(playerIndex);
  return found == idPawnsMap_.end() ? Pawns() : found->second;
}

PawnManager::PawnRef PawnManager::GetPawnById(int playerIndex, int pawnId) const {
  const Pawns pawns = GetAllPawnsByIndex(playerIndex);
  return pawnId >= 0 && pawnId < int(pawns.size()) ? pawns[pawnId] : nullptr;
}

Ref<DaruCell> PawnManager::GetDaruCellFromPawn(int playerIndex, int pawnId) const {
  const PawnRef pawn = GetPawnById(playerIndex, pawnId);
  return pawn ? pawn->CurrentCell() : nullptr;
}

// ---- Pawns that may be moved now

void PawnManager::ActivatePawns(int playerIndex, int pawnId) {}
void PawnManager::DisablePawns(int playerIndex) { pawnsAreHighlighted_ = false; }
void PawnManager::CheckAndBounceHighlightedPawns() {}
