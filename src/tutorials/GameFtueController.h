#pragma once
// Leads a new player through his first game, against a computer player of the game server. Each of his taps leads to
// the next step of a list; the server deals the dice that go with it.

#include <deque>
#include <map>
#include <optional>
#include <set>

#include "engine/Event.h"
#include "foundation/AbstractController.h"

enum class ScriptedGameFtueItems {
  NONE,  // also in the list: he simply plays
  WELCOME,
  TAP_TO_ROLL,
  SELECT_TOKEN,
  TOKEN_OUT_WITH_FIVE,
  SELECT_TOKEN_WITH_ONLY_HAND,
  CONTEXTUAL_FTUE_ROLLED_DOUBLE,
  KILL_CHANCE,
  KILL_MADE,
  DICE_ACK_AUTO_MOVE,  // the roll moves a pawn by itself
  COMPETED,            // it is over
};

class GameFtueController : public AbstractController<GameFtueController> {
 public:
  using Item = ScriptedGameFtueItems;

  bool IsFirstBotRoom = false;  // the game that is played is the one for it, as the server says to who joins

  void CheckAndStartScriptedFtue();
  void SetNextFTUEState();
  void Reset() override;

  engine::Event<Item> m_OnFtueStateUpdate;
  engine::Event<> m_OnHideContextualFtue;  // before each step

  // ---- Whom it is for

  static bool isExpEligible();  // the older tutorial and its hints are not for him, then
  bool IsLeading() const { return IsFirstBotRoom && !IsFtueCompleted(); }

  // ---- What the step on the screen allows

  Item CurrentFtueStep() const { return step_; }
  bool IsFtueCompleted() const { return step_ == Item::COMPETED; }
  bool isBlackoutActive() const { return step_ != Item::NONE && step_ != Item::COMPETED; }
  bool highlightOnlyOneHomePawn() const { return step_ == Item::TOKEN_OUT_WITH_FIVE; }  // that with the id 1
  bool canAutoMoveOnPawnAck() const { return step_ != Item::SELECT_TOKEN && step_ != Item::DICE_ACK_AUTO_MOVE; }
  bool canAutoMoveOnDiceAck() const { return step_ > Item::KILL_MADE; }
  bool showHandOnDiceAfterDelay() const { return step_ == Item::CONTEXTUAL_FTUE_ROLLED_DOUBLE; }
  bool canShowHandPointer() const;
  bool IsPawnDiceClickBlocked() const;  // without any network his tap would be lost, and the steps count taps

  // ---- A broken line. A tap that the server has not heard is still to be made, so its step is taken back.

  enum class HeardTap { None, Roll, Pawn };
  HeardTap TakeBackUnheardTap();  // once the table stands as the server knows it; the one that has led there

 protected:
  void Initialize() override;

 private:
  // What a tap changes.
  struct Table {
    int turn = -1;
    std::map<std::pair<int, int>, int> pawns;  // cells, by player and pawn
    std::set<int> moves;                       // that he may choose from
    bool operator==(const Table&) const = default;
  };
  static Table TableNow();

  std::deque<Item> m_ftueItems;  // still to come
  Item step_ = Item::NONE;
  bool isFtueStarted_ = false;

  struct Tap {
    Table table;
    std::deque<Item> items;
    Item step = Item::NONE;
  };
  std::optional<Tap> lastTap_;  // with all as it was before
};
