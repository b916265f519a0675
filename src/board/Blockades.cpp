#include "board/Blockades.h"

#include "actions/ActionController.h"
#include "board/DaruCell.h"
#include "board/PawnManager.h"
#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Particles.h"
#include "foundation/Feedback.h"
#include "foundation/Parts.h"
#include "foundation/SoundManager.h"
#include "rules/PawnPlaces.h"
#include "session/GamePlayer.h"

COMPONENT(BlockadeTileAnim)
COMPONENT(TileBlockade)
COMPONENT(BlockadeHint)
COMPONENT(BlockadeAnim)
COMPONENT(BlockObject)

namespace {

constexpr int kNeverShown = 1;

}  // namespace

// ---- One block

void BlockadeTileAnim::OnCreate() {
  Show(m_staticBlock, false);
  Show(m_animatedBlocks, false);
  Show(m_breakingVfx, false);
}

void BlockadeTileAnim::OnDisable() {
  if (m_animationInProgress) OnAnimEvent("anim_complete");
}

void BlockadeTileAnim::ToggleAnimatedBlocks(bool active) {
  if (m_animationInProgress) return;
  Show(m_animatedBlocks, active);
  if (!active) return;
  PlaySound(SOUNDS::BLOCKADE_FORMED);
  Show(m_staticBlock, false);
  m_animator->Play("Blockade_Anim");
  m_animationInProgress = true;
}

void BlockadeTileAnim::OnAnimEvent(const std::string& eventName) {
  if (eventName != "anim_complete") return;
  m_animationInProgress = false;
  Show(m_animatedBlocks, false);
  Show(m_staticBlock, m_staticStatusAfterComplete);
}

void BlockadeTileAnim::ToggleStaticBlock(bool active, bool playBreakAnim) {
  m_staticStatusAfterComplete = active;
  const bool isSeen = m_staticBlock->entity().IsActive() || m_animatedBlocks->IsActive();
  if (!playBreakAnim || !isSeen) {
    if (!m_animationInProgress) Show(m_staticBlock, active);
    return;
  }
  PlaySound(SOUNDS::BLOCKADE_BREAK);
  Show(m_staticBlock, active);
  Show(m_animatedBlocks, active);
  Show(m_breakingVfx, true);
  m_breakingVfx->Play();
  m_animator->Reset();
  m_animationInProgress = false;
}

void BlockadeTileAnim::ReplaceStaticSprite(const engine::Sprite& sprite) { m_staticBlock->SetSprite(sprite); }
void BlockadeTileAnim::SetStaticTileScale(const engine::Vec3& scale) { m_staticBlock->entity().SetLocalScale(scale); }

// ---- The cell of a block

BlockadeTileAnim* TileBlockade::InstantiateBlockade() {
  if (m_blockade) return m_blockade.Get();
  const int entry = static_cast<int>(m_blockadeType) - 1;
  if (entry < 0 || entry >= static_cast<int>(blockades_.size())) return nullptr;
  m_blockade = blockades_[entry].Make(&entity())->Get<BlockadeTileAnim>();
  if (m_angledSprite) m_blockade->ReplaceStaticSprite(m_angledSprite);
  if (m_staticTileScale != engine::Vec3()) m_blockade->SetStaticTileScale(m_staticTileScale);
  return m_blockade.Get();
}

void TileBlockade::ToggleStaticBlock(bool active, bool playBreakAnim) {
  if (BlockadeTileAnim* block = InstantiateBlockade()) block->ToggleStaticBlock(active, playBreakAnim);
}
void TileBlockade::ToggleAnimatedBlocks(bool active) {
  if (BlockadeTileAnim* block = InstantiateBlockade()) block->ToggleAnimatedBlocks(active);
}

// ---- All blocks

bool BlockadeHint::Shows(const engine::Ref<DaruCell>& cell) const {
  return std::find(blockedDaruCell.begin(), blockedDaruCell.end(), cell) != blockedDaruCell.end();
}

bool BlockadeHint::IsAt(const engine::Vec3& place) const {
  constexpr float kReach = 0.7f;  // the next cell is 1 away
  return std::ranges::any_of(blockedDaruCell,
                             [&](const auto& cell) { return cell && cell->GetDistance(place) < kReach; });
}

void BlockadeHint::AddBlockadeFeedbackToCellPosition(const engine::Ref<DaruCell>& cell) {
  if (cell->index_ == kHome || cell->index_ == kNeverShown || Shows(cell)) return;
  cell->ToggleBlock(true, false);
  blockedDaruCell.push_back(cell);
}

void BlockadeHint::DisableBlockadeAnimAtCell(const engine::Ref<DaruCell>& cell, bool playBreakAnim) {
  if (std::erase(blockedDaruCell, cell) == 0) return;
  cell->ToggleBlock(false, playBreakAnim);
  cell->ToggleBlockadeAnim(false);
}

void BlockadeHint::DisableAllActiveBlockadeObjects() {
  for (const engine::Ref<DaruCell>& cell : std::exchange(blockedDaruCell, {})) {
    if (!cell) continue;  // of an earlier board
    cell->ToggleBlock(false, false);
    cell->ToggleBlockadeAnim(false);
  }
}

void BlockadeHint::CheckAndReinitializeBlockadeObjectInPlaces(
    const std::vector<std::shared_ptr<GamePlayer>>& seatedPlayers) {
  if (!canShowBlockade_) return;
  DisableAllActiveBlockadeObjects();
  if (!pawnManager_) return;
  for (const auto& player : seatedPlayers)
    for (const PawnManager::Blockade& one : pawnManager_->GetBlockedParchisCellForPlayer(player->Index))
      AddBlockadeFeedbackToCellPosition(one.cell);
}

void BlockadeHint::ToggleBlockadeShow(bool value) {
  if (!value) DisableAllActiveBlockadeObjects();
  canShowBlockade_ = value;
}

void BlockadeHint::OnClick() {
  if (IsPending("click")) return;
  Utils::VibrateDeviceForSecons(1);
  PlaySound(SOUNDS::BLOCKADE_TAP_SOUND);
  After("click", 2, [] {});
}

// ---- Simpler blocks

void BlockadeAnim::SetShown(bool shown) {
  blockadeCanvas_->SetEnabled(shown);
  blockadeAnimator_->SetEnabled(shown);
}

void BlockadeAnim::ToggleBlockadeAnimation(bool value) {
  if (value)
    ActionController::Instance().Start(Play());
  else
    SetShown(false);
}

engine::Routine BlockadeAnim::Play() {
  const engine::Ref<BlockadeAnim> me = this;
  blockadeAnimator_->SetEnabled(true);
  const Finally hide([me] {
    if (me) me->SetShown(false);
  });
  co_await engine::Seconds(0.2);
  if (!me) co_return;
  blockadeCanvas_->SetEnabled(true);
  ActionController::Instance().Start(PlaySound());
  co_await engine::Seconds(2);
}

engine::Routine BlockadeAnim::PlaySound() {
  co_await engine::Seconds(1);
  PlayInGame(SOUNDS::BLOCKADE_SOUND);
}

void BlockObject::ToggleBlockSprite(bool value) { blockSprite_->SetEnabled(value); }
