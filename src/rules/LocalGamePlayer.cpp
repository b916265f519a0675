#include "rules/LocalGamePlayer.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "foundation/QJLogger.h"
#include "protocol/PlayerScoreInfo.h"
#include "rules/GameRule.h"

namespace {

bool IsDice(MovePriority priority) { return priority == MovePriority::ACTIVATE || priority == MovePriority::NORMAL; }

const char* NameOf(MovePriority priority) {
  switch (priority) {
    case MovePriority::FIRST:
      return "FIRST";
    case MovePriority::ACTIVATE:
      return "ACTIVATE";
    case MovePriority::NORMAL:
      return "NORMAL";
    case MovePriority::END:
      return "END";
    default:
      return "OTHER";
  }
}

void AddAvailable(const std::vector<LocalMoveObject>& from, std::vector<LocalMoveObject>& to) {
  std::copy_if(from.begin(), from.end(), std::back_inserter(to), [](const auto& move) { return move.Available; });
}

}  // namespace

void LocalGamePlayer::InitForLocalGame(std::string pid, std::string name) {
  SetPid(std::move(pid));
  Name = std::move(name);
  Index = -1;
}

void LocalGamePlayer::InitWithPlayerInfo(const PlayerInfo& data) {
  GamePlayer::InitWithPlayerInfo(data);
  ResetCurrentTurnDetails();
  if (::IsParchisiMode()) {
    PrevDiceRollValue = data.PreviousDiceRoll;
    for (const LocalMoveObject& die : data.AvailableValues)
      currTurnDiceRollArr_.push_back({die.MoveCount, MovePriority::NORMAL, true});
    for (const int place : data.UsedDice)
      if (place <= std::ssize(currTurnDiceRollArr_))
        currTurnDiceRollArr_.insert(currTurnDiceRollArr_.begin() + place, {0, MovePriority::NORMAL, false});
    extraMoves_ = data.extraMoves;
    PutUsedExtraMovesLast();
    pawnIndex_ = data.pawnIndexes;
  } else {
    PrevDiceRollValue = {data.PendingDiceRoll};
    if (data.PendingDiceRoll > 0) currTurnDiceRollArr_.push_back({data.PendingDiceRoll, MovePriority::NORMAL, true});
  }
  sixRolledCount_ = data.sixRolledInTurn;
  queuedTurnsCount_ = data.queuedTurns;
  Score = data.ownScore;
  LastScoreUpdatedTime = data.lastScoreUpdatedTime;
  DebugDiceValue = data.DebugDiceVal;
  DoubleDebugDiceValue = data.DoubleDebugDiceVal;
}

void LocalGamePlayer::UpdateBoot(const PlayerInfo& info) {
  GamePlayer::UpdateBoot(info);
  LastScoreUpdatedTime = info.lastScoreUpdatedTime;
}

void LocalGamePlayer::ScoreUpdate(const PlayerScoreInfo& info) {
  GamePlayer::ScoreUpdate(info);
  Score = info.OwnScore;
  LastScoreUpdatedTime = info.LastScoreUpdatedTime;
}

// ---- Pawns

void LocalGamePlayer::InitPawnPositions(const std::vector<int>& startPositions) {
  PawnPositionMap pawns;
  for (int position : startPositions) pawns.emplace(static_cast<int>(pawns.size()), position);
  UpdatePawnPostion(std::move(pawns));
}

void LocalGamePlayer::OnPawnsMoved() {
  for (std::vector<int>& pawns : pawnsByState_) pawns.clear();
  for (const auto& [pawnId, position] : pawnIndex_) {
    PawnState state = position >= 0    ? PawnState::ACTIVE
                      : position == -1 ? PawnState::INITIAL_STATE
                      : position == -2 ? PawnState::INACTIVE
                                       : PawnState::UNKNOWN;
    pawnsByState_[static_cast<int>(state)].push_back(pawnId);
  }
}

int LocalGamePlayer::RandomOf(PawnState state) const {
  const std::vector<int>& pawns = PawnsIn(state);
  return pawns.empty() ? -1 : pawns[engine::Random::Range(0, static_cast<int>(pawns.size()))];
}

bool LocalGamePlayer::HasAnyPawnsAboveThisProgress(int position) const {
  return std::any_of(pawnIndex_.begin(), pawnIndex_.end(),
                     [position](const auto& pawn) { return pawn.second > position; });
}

int LocalGamePlayer::GetPairedPawn(int pawnId) const {
  const int cell = GetCellIndex(pawnId);
  if (cell < 0) return -1;
  for (const auto& [other, position] : pawnIndex_)
    if (other != pawnId && position == cell) return other;
  return -1;
}

bool LocalGamePlayer::CanEnterHouse(const GameRule& rule) const { return numberOfPawnsKilled_ >= rule.CaptureForHome; }

void LocalGamePlayer::DecrementPawnBlockCounter() {
  for (auto pawn = pawnBlockerCount_.begin(); pawn != pawnBlockerCount_.end(); ++pawn)
    if (pawn->second > 0) --pawn.value();
}

bool LocalGamePlayer::IsPawnBlocked(int pawnId) const {
  return std::any_of(pawnBlockerCount_.begin(), pawnBlockerCount_.end(),
                     [pawnId](const auto& pawn) { return pawn.first == pawnId && pawn.second > 0; });
}

int LocalGamePlayer::GetBlockedPawnsCount() const {
  return static_cast<int>(std::count_if(pawnBlockerCount_.begin(), pawnBlockerCount_.end(),
                                        [](const auto& pawn) { return pawn.second > 0; }));
}

// ---- The moves of the turn

void LocalGamePlayer::AddDiceRollToCurrTurn(int diceVal, const GameRule& rule) {
  const bool activates = rule.IsNumberEligibleToActivatePawn(diceVal);
  currTurnDiceRollArr_.push_back({diceVal, activates ? MovePriority::ACTIVATE : MovePriority::NORMAL, true});
}

void LocalGamePlayer::AddExtraMoves(int moveCount) {
  extraMoves_.push_back({moveCount, MovePriority::FIRST, true});
  PutUsedExtraMovesLast();
}

void LocalGamePlayer::PutUsedExtraMovesLast() {
  std::stable_partition(extraMoves_.begin(), extraMoves_.end(), [](const auto& move) { return move.Available; });
}

std::vector<LocalMoveObject> LocalGamePlayer::GetAllAvailableMoves() const {
  std::vector<LocalMoveObject> moves;
  moves.reserve(NumberOfDiceRolls());
  AddAvailable(extraMoves_, moves);
  AddAvailable(currTurnDiceRollArr_, moves);
  return moves;
}

bool LocalGamePlayer::HasDouble() const {
  auto isLeft = [](const LocalMoveObject& die) { return die.Available; };
  const auto end = currTurnDiceRollArr_.end();
  const auto first = std::find_if(currTurnDiceRollArr_.begin(), end, isLeft);
  const auto second = first == end ? end : std::find_if(first + 1, end, isLeft);
  return second != end && first->MoveCount == second->MoveCount;
}

std::vector<LocalMoveObject> LocalGamePlayer::GetPendingDiceRollValues() const {
  std::vector<LocalMoveObject> dice;
  AddAvailable(currTurnDiceRollArr_, dice);
  return dice;
}

std::vector<LocalMoveObject> LocalGamePlayer::GetAllMovesInCurrTurn() const {
  std::vector<LocalMoveObject> moves = extraMoves_;
  moves.insert(moves.end(), currTurnDiceRollArr_.begin(), currTurnDiceRollArr_.end());
  return moves;
}

std::vector<LocalMoveObject> LocalGamePlayer::GetAllMovesOfPriority(MovePriority priority, bool includeUsed) const {
  std::vector<LocalMoveObject> moves;
  moves.reserve(NumberOfDiceRolls());
  for (int index = 0; const LocalMoveObject* move = FindMove(index, priority); ++index)
    if (includeUsed || move->Available) moves.push_back(*move);
  return moves;
}

MovePriority LocalGamePlayer::GetHighestAvailablePriority() const {
  if (!extraMoves_.empty() && extraMoves_[0].Available) return extraMoves_[0].Priority;
  const bool anyDie = std::any_of(currTurnDiceRollArr_.begin(), currTurnDiceRollArr_.end(),
                                  [](const auto& move) { return move.Available; });
  return anyDie ? MovePriority::NORMAL : MovePriority::OTHER;
}

std::vector<LocalMoveObject> LocalGamePlayer::GetHighestPriorityMoves(int priorityFloor) const {
  std::vector<LocalMoveObject> moves;
  moves.reserve(NumberOfDiceRolls());
  for (const LocalMoveObject& move : extraMoves_) {
    if (!move.Available || static_cast<int>(move.Priority) <= priorityFloor) continue;
    if (!moves.empty() && move.Priority < moves[0].Priority) moves.clear();
    if (moves.empty() || move.Priority == moves[0].Priority) moves.push_back(move);
  }
  if (!moves.empty() || priorityFloor >= static_cast<int>(MovePriority::NORMAL)) return moves;
  for (MovePriority priority : {MovePriority::ACTIVATE, MovePriority::NORMAL})
    for (const LocalMoveObject& die : currTurnDiceRollArr_)
      if (die.Available && die.Priority == priority) moves.push_back(die);
  return moves;
}

const LocalMoveObject* LocalGamePlayer::FindMove(int moveIndex, MovePriority priority) const {
  if (moveIndex < 0) return nullptr;
  for (const LocalMoveObject& move : extraMoves_)
    if (move.Priority == priority && moveIndex-- == 0) return &move;
  if (!IsDice(priority) || moveIndex >= static_cast<int>(currTurnDiceRollArr_.size())) return nullptr;
  return &currTurnDiceRollArr_[moveIndex];
}

int LocalGamePlayer::GetMoveIndexFromValue(int moveCount, MovePriority priority) const {
  for (int index = 0; const LocalMoveObject* move = FindMove(index, priority); ++index)
    if (move->Available && move->MoveCount == moveCount) return index;
  return -1;
}

bool LocalGamePlayer::IsMoveIndexValid(int moveIndex, MovePriority priority) const {
  if (const LocalMoveObject* move = FindMove(moveIndex, priority)) return move->Available;
  if (IsDice(priority)) {
    const std::string text = fmt::format(
        "Exception :: IsMoveIndexValid :: tempIndex: {0}, moveIndex= {0}, Exception-> there is no such die", moveIndex);
    QJLogger::Log(text);
    QJLogger::LogException(text);
  }
  return false;
}

void LocalGamePlayer::UpdateMoveAvailability(int moveIndex, MovePriority priority) {
  if (auto* move = const_cast<LocalMoveObject*>(FindMove(moveIndex, priority))) move->Available = false;
  PutUsedExtraMovesLast();
}

void LocalGamePlayer::DiscardAllMovesOfPriority(MovePriority priority) {
  for (LocalMoveObject& move : extraMoves_)
    if (move.Priority == priority) move.Available = false;
  if (IsDice(priority))
    for (LocalMoveObject& move : currTurnDiceRollArr_) move.Available = false;
  PutUsedExtraMovesLast();
}

int LocalGamePlayer::GetPendingDiceRollVal() const {
  return currTurnDiceRollArr_.empty() || IsMoveForCurrentDiceRollsPlayed() ? 0 : currTurnDiceRollArr_.back().MoveCount;
}

void LocalGamePlayer::ResetDebugValue() {
  DebugDiceValue = -1;
  DoubleDebugDiceValue = {-1, -1};
}

void LocalGamePlayer::ResetDiceRoll() {
  currTurnDiceRollArr_.clear();
  extraMoves_.clear();
}

void LocalGamePlayer::ResetCurrentTurnDetails() {
  GamePlayer::ResetCurrentTurnDetails();
  ResetDiceRoll();
  numberOfPawnsMoved_ = 0;
}

void LocalGamePlayer::ResetOnSit() {
  ResetSixCount();
  ResetQueuedTurnsCountToDefault();
  ResetCurrentTurnDetails();
  pawnBlockerCount_.clear();
  SelfGameCompleted = false;
}

void LocalGamePlayer::PrintCurrentDiceRolls(const std::string& from) const {
  std::string text = "PrintCurrentDiceRolls :: " + from + " :: CurrentDiceRolls :: ";
  for (const LocalMoveObject& move : currTurnDiceRollArr_)
    text += fmt::format("[value= {}, availability= {}, priority= {}],", move.MoveCount,
                        move.Available ? "True" : "False", NameOf(move.Priority));
  engine::Log::Write(engine::Log::Level::Trace, text);
}

// ---- Counters

void LocalGamePlayer::IncrementSixRolled(int count) {
  hasSeenASix_ = true;
  sixRolledCount_ += count;
}

void LocalGamePlayer::IncrementTurnCount(bool hasCaptured) {
  ++turnCount_;
  turnsSinceCapture_ = hasCaptured ? 0 : turnsSinceCapture_ + 1;
}

void LocalGamePlayer::OnPowerupUsed(const std::string& powerupId, int price, int nextPrice, int count) {
  if (nextPrice == 0 || !PowerUps.contains(powerupId)) return;
  PowerupCount = count;
  PowerUpPrice = price;
  IsPowerupUsed = true;
  NextPowerupPrice = nextPrice;
}
