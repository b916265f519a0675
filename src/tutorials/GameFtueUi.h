#pragma once
// Draws the scripted first game, and the hints on the rules in the games after it, over the board.

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "foundation/Enums.h"
#include "tutorials/GameFtueController.h"

class GameFtueToaster;
class SkipTutorialFtue;
class WayArrows;

class GameFtueUi : public engine::Component {
 public:
  using Step = ScriptedGameFtueItems;
  using Hint = GameContextualFtueItems;

  void Reset(bool fromInitBoard);                     // for a new board; else the tutorial is over
  void SetWaitingLayerVisible(bool isVisible);        // it takes the place of the chest
  void SetSkipTutorialButtonEnabled(bool isEnabled);  // shows it where it may be
  bool IsSkipTutorialButtonEnabled = false;
  void SetChestOpening(bool isOpening);  // it is shown large meanwhile
  const engine::Ref<SkipTutorialFtue>& SkipButton() const { return SkipTutorialFtue_; }
  Step InTransitionToStep() const { return inTransitionToStep_; }  // NONE once it can be seen

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  void Listen();
  void StopListening();

  // Steps
  void OnFtueStateUpdate(Step step);
  double HideCurrentStep();  // seconds that it takes
  void ShowNextStep(Step step);
  void ResetAll(bool fromReset);
  void ShowChest();

  // Hints
  void OnContextualFtueUpdate(Hint hint);
  void ShowHint(Hint hint, int diceValue);
  void HideHint(bool isAtOnce);
  void OnHideContextualFtue();

  // Where things are, in the board's world
  engine::Vec3 PlaceOfDice() const;
  engine::Vec3 PlaceOfPawn() const;  // that he is to tap
  engine::Vec3 PlaceOfHome() const;
  std::vector<engine::Vec2> WayToCapture() const;  // in the space of the arrows
  std::vector<engine::Vec2> WayHome() const;
  engine::Vec2 OnScreen(const engine::Vec3& place) const;
  void PutPartsInPlace();

  // What a step may show; the order is that of the template.
  enum Part { Dark, Dice, Nest, Pawn, Home, Hand, RollText, kParts };
  std::vector<engine::Ref<engine::Entity>> parts_;
  engine::Ref<WayArrows> m_arrowKillPathAnim, m_arrowHomeLaneAnim;
  engine::Ref<engine::Entity> m_chest;    // the prize, on the home of the board
  engine::Ref<engine::Entity> hintRing_;  // around the pawn that a hint speaks of
  engine::Ref<GameFtueToaster> m_gameToaster, m_gameToasterWithoutDiceBoy;
  engine::Ref<SkipTutorialFtue> SkipTutorialFtue_;

  Step m_currentFtueStep = Step::NONE, inTransitionToStep_ = Step::NONE;
  bool isChestActive_ = false, isWaitingLayerVisible_ = false, isChestOpening_ = false;
  int pawnToTap_ = -1;
  std::vector<int> hintPawns_;

  FIELDS(parts_, m_arrowKillPathAnim, m_arrowHomeLaneAnim, m_chest, hintRing_, m_gameToaster,
         m_gameToasterWithoutDiceBoy, SkipTutorialFtue_)
};
