#include "chat/EmojiEngineAnim.h"

#include "engine/Animator.h"

COMPONENT(EmojiEngineAnim)

float EmojiEngineAnim::GetAnimationLength() const { return animator_->Length(); }

void EmojiEngineAnim::SetSelfDestruct(const engine::Ref<engine::Entity>& holder) const {
  engine::Destroy(holder, GetAnimationLength());
}
