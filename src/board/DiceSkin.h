#pragma once
// The look and the sound of a die: its colours, its shape, and what plays on it when a value is shown.

#include <map>

#include "config/SkinRecords.h"
#include "engine/Component.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

class DiceSkin : public engine::Component {
 public:
  void ChangeSkin(const DiceSkinConfig& look, const DiceObjSkinConfig& shape);
  bool ShowDice(const std::string& diceId);  // of the catalogue; false while it is not there, then it is fetched

  const engine::Clip& GetRollSound() const { return config_.RollSound; }  // none for a skin without one
  // From `start` to `end` seconds, 0 for all of it. The usual sound where the skin has none, or isn't to use it.
  void playDiceRollSFXSound(float start, float end, bool playNormalSfx);
  void PlayAnimation(int number, bool hasDouble, bool playNormalSfx);  // as a value is shown

 protected:
  void OnDisable() override;

 private:
  using Animation = engine::Ref<engine::Animator>;

  Animation getAnimator(int number);

  DiceSkinConfig config_;
  std::map<int, Animation> animatorList_;  // by what they play for; none for most
  Animation currentAnimator_;

  engine::Ref<engine::MeshView> rendererMesh;
  engine::Ref<engine::Image> logo;  // on a die that waits for its throw

  FIELDS(rendererMesh, logo)
};
