#pragma once
// An emoji that is an animated object of its bundle in place of a skeleton.

#include "engine/Component.h"
#include "engine/Sound.h"

namespace engine {
class Animator;
}

class EmojiEngineAnim : public engine::Component {
 public:
  float GetAnimationLength() const;                                       // seconds of the state that it begins with
  void SetSelfDestruct(const engine::Ref<engine::Entity>& holder) const;  // which goes as that ends
  void SetAudioClip(const engine::Clip& clip);                            // sounds as each further round begins

 private:
  void PlayAudio();

  engine::Ref<engine::Animator> animator_;
  engine::Clip audioClip_;

  FIELDS(animator_)
};
