#include "rules/BoardGeometry.h"

#include "foundation/Constants.h"

namespace {

// Here the local progress counts from the quadrant's first cell, and no pawn leaves the track.
bool HasNoWayHome(RuleType rule) { return rule == RuleType::PARCHISI_RUSH; }

}  // namespace

BoardGeometry::BoardGeometry(GameRule rule, User user)
    : rule_(std::move(rule)),
      circumferenceOfAQuad_(2 * rule_.QuadrantLength + 1),
      circumference_(rule_.NumberOfHouses * circumferenceOfAQuad_) {
  // The client still shows them in the single-die rush.
  if (user == User::ROOM ? IsRush(rule_.rule) : rule_.rule == RuleType::PARCHISI_RUSH) return;
  for (int quad = 0; quad < rule_.NumberOfHouses; ++quad)
    for (int offset : rule_.QuadrantSafeIdx)
      safeIndexes_.push_back(quad * circumferenceOfAQuad_ + 2 * rule_.QuadrantLength - rule_.QuadrantStartIdx - offset);
}

bool BoardGeometry::IsAStartingIndex(int cell) const {
  return cell >= 0 && cell < circumference_ && cell % circumferenceOfAQuad_ == rule_.QuadrantStartIdx;
}

bool BoardGeometry::IsLocationASafeZone(int cell) const {
  if (cell < 0) return false;
  return cell >= circumference_ || IsAStartingIndex(cell) ||
         std::find(safeIndexes_.begin(), safeIndexes_.end(), cell) != safeIndexes_.end();
}

bool BoardGeometry::IsLocationASafeZoneCapture(int cell) const {
  return IsLocationASafeZone(cell) && !(IsParchisiMode(rule_.rule) && IsAStartingIndex(cell));
}

int BoardGeometry::GetLocalProgressForPawn(int index, int cell) const {
  if (cell < 0) return cell;
  const bool inLane = cell >= circumference_ && !HasNoWayHome(rule_.rule);
  if (inLane) return cell - rule_.QuadrantStartIdx - index * HouseLengthForPawn() + 1;
  const int first = HasNoWayHome(rule_.rule) ? index * circumferenceOfAQuad_ : GetStartPositionForIndex(index) - 1;
  const int local = cell - first;
  return local < 0 ? local + circumference_ : local;
}

int BoardGeometry::ConvertLocalToGlobalPosition(int index, int local) const {
  if (local < 0) return local;
  if (HasNoWayHome(rule_.rule)) return (local + index * circumferenceOfAQuad_) % circumference_;
  if (local == FinishProgress()) return -2;
  const int inLane = local - NonHouseLengthForPawn();
  if (inLane > 0) return GetHouseStartPos(index) + inLane;
  return (local + GetStartPositionForIndex(index) - 1) % circumference_;
}

int BoardGeometry::GetPawnPosAfterMoveNew(int index, int cell, int moveCount, bool canEnterHouse) const {
  if (cell == -2) return -1;
  if (cell == -1) return rule_.IsNumberEligibleToActivatePawn(moveCount) ? GetStartPositionForIndex(index) : -1;
  const int local = GetLocalProgressForPawn(index, cell) + moveCount;
  if (local <= NonHouseLengthForPawn() || !canEnterHouse) return (cell + moveCount) % circumference_;
  return local > FinishProgress() ? -1 : ConvertLocalToGlobalPosition(index, local);
}

int BoardGeometry::ConvertToActualCellIndex(int serverCell) const {
  return rule_.rule == RuleType::RUSH ? Constants::ServerPosToBoardPosMap.Get(serverCell, serverCell) : serverCell;
}

int BoardGeometry::GetChangePosition(int cell) const {
  return rule_.rule == RuleType::RUSH ? Constants::BoardToServerPosMap.Get(cell, cell) : cell;
}
