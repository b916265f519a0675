#pragma once
// Draws the tutorial on the board.

#include "engine/Component.h"
#include "engine/Math.h"

class FtueStage;
class GameFtueUi;

class ParchisFTUEOverlayUI : public engine::Component {
 public:
  void Initialize();                                        // it begins
  void ToggleFTUEObject(bool isShown);                      // what its present state explains
  void SetReferenceToConatinerPos(const engine::Vec3& at);  // the numbers to choose from, over a pawn

 private:
  engine::Ref<FtueStage> stage_;
  engine::Ref<GameFtueUi> view_;

  FIELDS(stage_, view_)
};
