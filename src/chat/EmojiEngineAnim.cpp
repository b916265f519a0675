#include "chat/EmojiEngineAnim.h"

#include "engine/Animator.h"
#include "foundation/SoundManager.h"

COMPONENT(EmojiEngineAnim)

float EmojiEngineAnim::GetAnimationLength() const { return animator_->Length(); }

void EmojiEngineAnim::SetSelfDestruct(const engine::Ref<engine::Entity>& holder) const {
  engine::Destroy(holder, GetAnimationLength());
}

void EmojiEngineAnim::SetAudioClip(const engine::Clip& clip) {
  CancelAll();
  audioClip_ = clip;
  const float round = GetAnimationLength();
  if (clip && round > 0) Every("sound", round, round, [this] { PlayAudio(); });
}

void EmojiEngineAnim::PlayAudio() { SoundManager::Instance().PlaySound(audioClip_, SOUNDPOOL::COMMON, 0, 0); }
