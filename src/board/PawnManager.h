#pragma once
// Owns the pawns on the board: makes them from the model, keeps them for the next game, and finds them.

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Template.h"

class Board;
class DaruCell;
class GamePlayer;
class Pawn;

class PawnManager : public engine::Component {
 public:
  using PawnRef = engine::Ref<Pawn>;
  using Pawns = std::vector<PawnRef>;  // of a player: by pawn id

  // A cell where nobody passes, with the player of each pawn that counts.
  struct Blockade {
    engine::Ref<DaruCell> cell;
    std::vector<int> players;
  };
  using Blockades = std::vector<Blockade>;

  // Coming and going
  void IntializePawns(const GamePlayer& player);
  void ReinitPawnsOnBotReplace(const GamePlayer& player, const std::string& oldPid);
  void RemoveAllPawns();
  void RemoveAllPawns(const std::string& pid);
  void RemoveAllPawns(int playerIndex);
  void TeleportPawnToCell(const GamePlayer& player);  // to where the model has them, at once
  // For the lists of cells alone; the pawn is drawn where it was. The cell may be none.
  static void PutOnCell(const PawnRef& pawn, int cellIndex, const engine::Ref<DaruCell>& cell);

  // Finding; none where there is no such pawn
  PawnRef GetPawnById(int playerIndex, int pawnId) const;           // counts it when he should have it
  PawnRef GetPawnById(int pawnId, const GamePlayer& player) const;  // the same, without a report
  Pawns GetAllPawnsByPid(const std::string& pid) const;
  Pawns GetAllPawnsByIndex(int playerIndex) const;
  Pawns GetPawnsOfSide(int playerIndex) const;  // also his partner's, which he moves once his own are home
  const Pawns& GetAllPawns() const { return allPawns_; }
  const std::map<std::string, Pawns>& GetPawnMap() const { return pidPawnsMap_; }  // by the player's id
  engine::Ref<DaruCell> GetDaruCellFromPawn(int playerIndex, int pawnId) const;
  engine::Vec3 GetActivepawnWorldPos(int playerIndex) const;  // where the tutorial points

  // Pawns that may be moved now
  void ActivatePawns(int playerIndex, int pawnId);
  void ActivatePawns(int playerIndex, const std::vector<int>& pawnIds);
  void DisablePawns(int playerIndex);
  void SetShowingHighlight() { pawnsAreHighlighted_ = true; }
  bool IsHighlightHappening() const { return pawnsAreHighlighted_; }
  bool ShowOrHidePointContainerByIndex(int playerIndex, bool show);  // whether bubbles came or went
  void ShowOrHideValueTextByIndex(int playerIndex, bool show);
  void ShowOrHideHighlightByIndex(int playerIndex, bool show);
  void CheckAndBounceHighlightedPawns();  // reminds the local player to move
  // Whose pawns are moved now: the local player's, his partner's, or those of who shares the device.
  int PlayedIndex() const;
  void HideKillSwordAnimForAllPawnbyPlayer(int playerIndex);

  // Blockades, in the order in which their first pawns are found
  std::vector<engine::Ref<DaruCell>> GetBlockedCellComponent(const Pawns& pawns) const;
  std::vector<int> GetBlockedCells(const Pawns& pawns) const;
  std::map<int, int> GetBlockedCellIndex() const;  // cell to player
  bool IsCellIndexBlocked(int cellIndex) const;
  Blockades GetCellsBlocked() const;  // also of two players together
  std::map<int, std::vector<int>> GetCellsBlockedIndex() const;
  Blockades GetBlockedParchisCell() const;
  Blockades GetBlockedParchisCellForPlayer(int playerIndex) const;

 private:
  PawnRef Take(int playerIndex);
  void Return(const PawnRef& pawn);
  engine::Color BubbleColor(const GamePlayer& owner) const;
  Pawns ActivePawns(int playerIndex) const;

  engine::Template pawnTemplate, parcheesiPawnTemplate, hintTooltipTemplate;
  engine::Ref<Board> boardManager;
  engine::Ref<engine::Entity> pawnContainer_;

  std::map<std::string, Pawns> pidPawnsMap_;
  std::set<std::string> replacedPids_;  // second names of pawns that somebody else plays now
  std::map<int, Pawns> idPawnsMap_;     // stay when their player leaves, until the next one comes
  Pawns allPawns_;
  Pawns pawnPool_, parcheesiPawnPool_;  // hidden, for the next game
  bool pawnsAreHighlighted_ = false;

  FIELDS(pawnTemplate, parcheesiPawnTemplate, hintTooltipTemplate, boardManager, pawnContainer_)
};
