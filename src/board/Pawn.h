#pragma once
// One pawn on the board.

#include "engine/SpriteView.h"

class DaruCell;

class Pawn : public engine::Component {
 public:
  int GetUserIndex() const { return userIdx_; }
  int GetpawnID() const { return pawnId_; }
  int GetLocalCellIndex() const { return cellIndex_; }
  const engine::Ref<DaruCell>& CurrentCell() const { return cell_; }

  // Touches on its bubbles
  void OnChoiceClicked(int choice);
  void OnSingleChoiceClicked();
  void OnTooltipClicked(int move1, int move2, bool isComposite);

 private:
  int userIdx_ = 0, pawnId_ = -1, cellIndex_ = -1;
  engine::Ref<DaruCell> cell_;

  FIELDS()
};
