#pragma once
// Explains a rule when it first matters, in the first games. Each hint comes in at most two of them, and once in each.

#include <array>
#include <vector>

#include "engine/Event.h"
#include "foundation/AbstractController.h"
#include "foundation/Enums.h"

class GameContextualFtueController : public AbstractController<GameContextualFtueController> {
 public:
  using Item = GameContextualFtueItems;

  void OnGameReset();
  void InitGameContextualFtueItems(const std::vector<Item>& order, int teachCount);

  bool havePendingContextualFtue() const { return !m_contextualFtueItems.empty(); }
  bool IsForBeginner() const;  // else none of them is ever asked for
  bool IsFtuePendingFor(Item item) const;
  void RemoveContextualItemForFtue(Item item);  // not in this game

  // ---- Asking for one. True when it is, or will be, on the screen: the usual notice then stays away.

  engine::Event<Item> m_OnContextualFtueUpdate;
  bool CheckAndShowContextualFtue(Item item);
  void CheckAndShowExtraRollForDouble();
  void SetBlockadePawnIds(int pawnId_1, int pawnId_2) { m_blockadePawns = {pawnId_1, pawnId_2}; }
  void SetSafeZonePawnPos(int pawnPos) { m_safeZonePawnPos = pawnPos; }
  int ShowExtraRollForDoublePostPawnMove = -1;  // the value of a double that is still being played; -1 for none

  // ---- For the view

  Item FtueInVisit = Item::NONE;              // on the screen, or about to be
  bool isFtueStillValid(Item item);           // counts it as taught when it is
  std::vector<int> PawnsOf(Item item) const;  // those that it speaks of, of the local player

 private:
  bool IsBlockadeStillActive() const;
  bool isMySinglePawnOnSafeZone() const { return PawnsOf(Item::SAFE_ZONE_CF).size() == 1; }
  void UpdateContextualFtueTeach(Item item);

  std::vector<Item> m_contextualFtueItems;  // still to be taught in this game
  int m_teachCount = 0;                     // in so many games at most
  std::vector<int> m_blockadePawns;
  int m_safeZonePawnPos = 0;
};
