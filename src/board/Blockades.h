#pragma once
// How cells show that two pawns stand in the way.

#include <vector>

#include "engine/Component.h"

class DaruCell;

// On a cell: the block that stands on it.
class TileBlockade : public engine::Component {
 public:
  void SetIndex(int index) { m_index = index; }
  void ToggleStaticBlock(bool active, bool playBreakAnim);
  void ToggleAnimatedBlocks(bool active);

 private:
  int m_index = -1;

  FIELDS()
};

// On the board: the cells that show a block.
class BlockadeHint : public engine::Component {
 public:
  void AddBlockadeFeedbackToCellPosition(const engine::Ref<DaruCell>& cell);
  void DisableBlockadeAnimAtCell(const engine::Ref<DaruCell>& cell, bool playBreakAnim);

 private:
  std::vector<engine::Ref<DaruCell>> blockedDaruCell_;

  FIELDS()
};
