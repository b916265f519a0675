#pragma once
// The tutorial on the board, for new players who don't get the scripted first game. Its step is kept on the device and
// only goes forward; a game that breaks off in between ends it for good.

#include "foundation/AbstractController.h"

class ParchisFTUEController : public AbstractController<ParchisFTUEController> {
 public:
  enum class FTUEState {
    NONE,
    FIRST_DICEROLL_STATE,
    FIRST_PAWNCLICK_STATE,
    SECOND_PAWNCLICK_STATE,
    SECOND_DICEROLL_STATE,
    THIRD_PAWNCLICK_STATE,
    DICE_VALUE_TOOLTIP_STATE,
    FTUE_MOVE_CAPTURED_AGAIN,  // this one and the next only where it teaches to capture
    FTUE_MOVE_SELECT_AFTER_CAPTURE,
    FTUE_END_STATE,
  };

  bool isFtueGame() const;     // the whole game is one for beginners
  bool isFtueEnabled() const;  // the tutorial runs in it
  bool HasLed() const { return isFtueEnabled() || (IsFTUEDisabled && isFtueGame()); }  // so far
  bool IsFtueCompleted() const;
  FTUEState GetCurrentState() const;  // as kept

  void EnableFtue();
  void SetNextFTUEState(FTUEState stateToSet);
  void DisableFTUE();
  void BreakOff();  // he plays another game

  bool IsFtueShowing = false;     // the overlay is on
  bool IsClickedForFTUE = false;  // he has opened the choice over the pawn
  bool IsFTUEDisabled = false;    // it was ended in this run of the app

 private:
  static constexpr int numberOfFtueSteps = 9;

  bool isFTUERunning_ = false;
  FTUEState currentState_ = FTUEState::NONE;
};
