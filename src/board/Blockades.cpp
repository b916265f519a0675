#include "board/Blockades.h"

#include "board/DaruCell.h"
#include "engine/Template.h"

COMPONENT(TileBlockade)
COMPONENT(BlockadeHint)

void TileBlockade::ToggleStaticBlock(bool active, bool playBreakAnim) {}
void TileBlockade::ToggleAnimatedBlocks(bool active) {}

void BlockadeHint::AddBlockadeFeedbackToCellPosition(const engine::Ref<DaruCell>& cell) {
  if (cell->index_ == -2 || cell->index_ == 1 || std::count(blockedDaruCell_.begin(), blockedDaruCell_.end(), cell))
    return;
  cell->ToggleBlock(true, false);
  blockedDaruCell_.push_back(cell);
}

void BlockadeHint::DisableBlockadeAnimAtCell(const engine::Ref<DaruCell>& cell, bool playBreakAnim) {
  if (std::erase(blockedDaruCell_, cell) == 0) return;
  cell->ToggleBlock(false, playBreakAnim);
  cell->ToggleBlockadeAnim(false);
}
