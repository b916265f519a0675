#include "tutorials/GameContextualFtueController.h"

#include "foundation/DaruCache.h"
#include "player/UserController.h"
#include "session/GameController.h"
#include "tutorials/GameFtueController.h"

namespace {

constexpr int kBeginnersLevel = 5;
constexpr int kTeachCount = 2;

}  // namespace

void GameContextualFtueController::OnGameReset() {
  using enum GameContextualFtueItems;
  static const std::vector<Item> order = {
      BLOCKADE_MADE_CF, BLOCKADE_BREAK_CF, EXTRA_MOVES_FOR_HOME_CF, EXTRA_ROLL_FOR_DOUBLE_CF, EXTRA_MOVES_FOR_KILL_CF,
      SELF_KILL_CF,     SAFE_ZONE_CF};
  DaruCache::InitGameFtueCache(order);
  InitGameContextualFtueItems(order, kTeachCount);
  FtueInVisit = Item::NONE;
  ShowExtraRollForDoublePostPawnMove = -1;
}

void GameContextualFtueController::InitGameContextualFtueItems(const std::vector<Item>& order, int teachCount) {
  m_teachCount = teachCount;
  m_contextualFtueItems.clear();
  for (Item item : order)
    if (DaruCache::getGameContextualFtueItemTeachCount(item) < m_teachCount) m_contextualFtueItems.push_back(item);
}

bool GameContextualFtueController::IsForBeginner() const {
  const UserModel* user = UserController::GetCurrentUser();
  return user && user->Level() <= kBeginnersLevel && GameFtueController::isExpEligible();
}

bool GameContextualFtueController::IsFtuePendingFor(Item item) const {
  return std::ranges::count(m_contextualFtueItems, item) > 0 && IsForBeginner();
}

void GameContextualFtueController::RemoveContextualItemForFtue(Item item) { std::erase(m_contextualFtueItems, item); }

void GameContextualFtueController::UpdateContextualFtueTeach(Item item) {
  RemoveContextualItemForFtue(item);
  DaruCache::setGameContextualFtueItemVisitCount(item, DaruCache::getGameContextualFtueItemTeachCount(item) + 1);
}

// ---- Requesting a hint

bool GameContextualFtueController::CheckAndShowContextualFtue(Item item) {
  if (!IsFtuePendingFor(item)) return FtueInVisit == item;
  m_OnContextualFtueUpdate(item);
  return true;
}

void GameContextualFtueController::CheckAndShowExtraRollForDouble() {
  if (ShowExtraRollForDoublePostPawnMove > 0) CheckAndShowContextualFtue(Item::EXTRA_ROLL_FOR_DOUBLE_CF);
  ShowExtraRollForDoublePostPawnMove = -1;
}

// ---- While a hint is shown

std::vector<int> GameContextualFtueController::PawnsOf(Item item) const {
  const GamePlayer* me = TheGame().Me();
  if (!me) return {};
  if (item == Item::BLOCKADE_MADE_CF || item == Item::BLOCKADE_BREAK_CF) return m_blockadePawns;
  std::vector<int> pawns;
  if (item == Item::SAFE_ZONE_CF)
    for (const auto& [pawn, cell] : me->PawnPos())
      if (cell == m_safeZonePawnPos) pawns.push_back(pawn);
  return pawns;
}

bool GameContextualFtueController::IsBlockadeStillActive() const {
  const GamePlayer* me = TheGame().Me();
  if (!me || m_blockadePawns.size() < 2) return false;
  const int cell = me->GetCellIndex(m_blockadePawns[0]);
  return cell >= 0 && cell == me->GetCellIndex(m_blockadePawns[1]);
}

bool GameContextualFtueController::isFtueStillValid(Item item) {
  if (item == Item::SAFE_ZONE_CF && !isMySinglePawnOnSafeZone()) return false;
  if (item == Item::BLOCKADE_MADE_CF && !IsBlockadeStillActive()) return false;
  UpdateContextualFtueTeach(item);
  return true;
}
