#pragma once
// Where the cells of a board lie: a shared track of one quadrant for each seat, and the seats' home lanes.
//
// Cells are numbered -1 for a pawn in its base, -2 for a finished one, from 0 along the track, and after the track the
// home lanes, seat by seat. A seat's local progress counts along its own way: 1 is its start cell, the home lane
// follows the last cell before it, then comes the finish. On the rush board of two dice it counts from the quadrant's
// first cell.

#include <vector>

#include "rules/GameRule.h"

class BoardGeometry {
 public:
  enum class User { ROOM, CLIENT };

  BoardGeometry() = default;  // without cells
  explicit BoardGeometry(GameRule rule, User user = User::ROOM);

  const GameRule& Rule() const { return rule_; }

  // Lengths in cells
  int Circumference() const { return circumference_; }
  int CircumferenceOfAQuad() const { return circumferenceOfAQuad_; }
  int HouseLengthForPawn() const { return rule_.HouseLength; }
  int NonHouseLengthForPawn() const { return circumference_ - rule_.QuadrantStartIdx; }  // of the track, for one pawn
  int GetTotalLengthForPawn() const { return HouseLengthForPawn() + NonHouseLengthForPawn(); }
  int FinishProgress() const { return GetTotalLengthForPawn() + 1; }  // local

  // Cells with a meaning
  const std::vector<int>& SafeIndexes() const { return safeIndexes_; }  // of the track, without start cells
  int GetStartPositionForIndex(int index) const { return index * circumferenceOfAQuad_ + rule_.QuadrantStartIdx; }
  int GetHouseStartPos(int index) const { return circumference_ + index * HouseLengthForPawn() - 1; }  // cell before it
  bool IsAStartingIndex(int cell) const;
  bool IsLocationASafeZone(int cell) const {  // lanes, safe cells and start cells
    return cell >= 0 && (cell >= circumference_ || isSafe_[static_cast<std::size_t>(cell)]);
  }
  bool IsALocationToBreakPair(int cell) const { return cell < circumference_ && IsLocationASafeZone(cell); }
  // Where nobody is captured: with two dice a start cell protects from a pawn that walks, but not from one that leaves
  // its base, so it does not count.
  bool IsLocationASafeZoneCapture(int cell) const;

  // A seat's own count. -1 and -2 stay as they are.
  int GetLocalProgressForPawn(int index, int cell) const;
  int ConvertLocalToGlobalPosition(int index, int local) const;
  // Where a pawn comes by a move; -2 when it finishes, -1 when it can't. Who may not enter the home lane goes on round
  // the track.
  int GetPawnPosAfterMoveNew(int index, int cell, int moveCount, bool canEnterHouse) const;

  // The server numbers the cells of the single-die rush board on the large board.
  int ConvertToActualCellIndex(int serverCell) const;
  int GetChangePosition(int cell) const;

 private:
  // After a round it begins anew. Divides seldom, since that is slow and ways are asked for all the time.
  int OnTrack(int cell) const { return cell < circumference_ ? cell : cell % circumference_; }

  // Here the local progress counts from the quadrant's first cell, and no pawn leaves the track.
  bool HasNoWayHome() const { return rule_.rule == RuleType::PARCHISI_RUSH; }

  GameRule rule_;
  int circumferenceOfAQuad_ = 0, circumference_ = 0;
  std::vector<int> safeIndexes_;
  std::vector<bool> isSafe_;  // the cells of the track
};

// ---- Ways, which are asked for all the time. Who walks one cell by cell looks up its start once.

inline int BoardGeometry::GetLocalProgressForPawn(int index, int cell) const {
  if (cell < 0) return cell;
  const bool inLane = cell >= circumference_ && !HasNoWayHome();
  if (inLane) return cell - rule_.QuadrantStartIdx - index * HouseLengthForPawn() + 1;
  const int first = HasNoWayHome() ? index * circumferenceOfAQuad_ : GetStartPositionForIndex(index) - 1;
  const int local = cell - first;
  return local < 0 ? local + circumference_ : local;
}

inline int BoardGeometry::ConvertLocalToGlobalPosition(int index, int local) const {
  if (local < 0) return local;
  if (HasNoWayHome()) return OnTrack(local + index * circumferenceOfAQuad_);
  if (local == FinishProgress()) return -2;
  const int inLane = local - NonHouseLengthForPawn();
  if (inLane > 0) return GetHouseStartPos(index) + inLane;
  return OnTrack(local + GetStartPositionForIndex(index) - 1);
}

[[gnu::always_inline]] inline int BoardGeometry::GetPawnPosAfterMoveNew(int index, int cell, int moveCount,
                                                                        bool canEnterHouse) const {
  if (cell == -2) return -1;
  if (cell == -1) return rule_.IsNumberEligibleToActivatePawn(moveCount) ? GetStartPositionForIndex(index) : -1;
  const int local = GetLocalProgressForPawn(index, cell) + moveCount;
  if (local <= NonHouseLengthForPawn() || !canEnterHouse) return OnTrack(cell + moveCount);
  return local > FinishProgress() ? -1 : ConvertLocalToGlobalPosition(index, local);
}
