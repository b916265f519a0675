#pragma once
// What the tutorials of games with one die, and the hints beside the cells, have shown so far. Counted for one run of
// the app.

#include "foundation/AbstractController.h"

class FTUEController : public AbstractController<FTUEController> {
 public:
  // ---- The tutorial

  bool IsFTUECompleted() const;  // in the present rule type
  bool FTUEEnabled() const;      // outside Parcheesi
  bool FTUEEnabledParcheesi() const;
  bool ShowPowerupFtue() const;  // an explanation of power-ups is due
  void StepComplete();           // of the present rule type
  bool FTUEVisible = false;      // one of its masks is on the screen
  bool IsHelpShown = false;      // that of the power-ups

  // A roll under an open mask lights no pawn in a first game of Parcheesi, but they are lit once it is gone.
  bool HoldPawns();
  void OnMaskClosed();
  void ForgetHeldPawns() { holdsPawns_ = false; }
  void ForgetMask() { FTUEVisible = holdsPawns_ = false; }  // a new table has none

  // ---- The hints beside the cells

  void IncrementDiceCounter() { ++ftueDiceCounter_; }
  void IncrementPawnClickCounter() { ++ftuePawnClickCounter_; }
  void SetPawnHintsShown(bool value) { ftuePawnHintsShown_ = value; }
  void SetTurnOffHintsShown(bool value) { ftueTurnOffHintsShown_ = value; }
  void SetPawnActiveHintsRemoved(bool value) { ftuePawnActiveHintsRemoved_ = value; }

  int FTUEStep() const { return ftueStep_; }
  int FTUEStepParcheesi() const { return ftueStepParcheesi_; }
  int FTUEDiceRollCounter() const { return ftueDiceCounter_; }
  int FTUEPawnClickCounter() const { return ftuePawnClickCounter_; }
  bool FTUEPawnHintsShown() const { return ftuePawnHintsShown_; }
  bool FTUETurnOffHintsFTUEShown() const { return ftueTurnOffHintsShown_; }
  bool FTUEPawnActiveHintsRemoved() const { return ftuePawnActiveHintsRemoved_; }
  bool ArePawnHintsShown() const { return ftuePawnHintsShown_ && !ftuePawnActiveHintsRemoved_; }

 private:
  bool IsDue(std::int64_t gamesPlayed) const;

  bool holdsPawns_ = false;
  int ftueStep_ = 0, ftueStepParcheesi_ = 0;  // steps shown, in other rule types and in Parcheesi
  int ftueDiceCounter_ = 0, ftuePawnClickCounter_ = 0;
  bool ftuePawnHintsShown_ = false, ftueTurnOffHintsShown_ = false, ftuePawnActiveHintsRemoved_ = false;
};
