#pragma once
// An emoji that is an animated object of its bundle in place of a skeleton.

#include "engine/Component.h"

namespace engine {
class Animator;
}

class EmojiEngineAnim : public engine::Component {
 public:
  float GetAnimationLength() const;                                       // seconds of the state that it begins with
  void SetSelfDestruct(const engine::Ref<engine::Entity>& holder) const;  // which goes as that ends

 private:
  engine::Ref<engine::Animator> animator_;

  FIELDS(animator_)
};
