#pragma once
#include "engine/Skeleton.h"
#include "engine/Sound.h"

// Plays the last animation of a skeleton, such as an animated emoji, on the SkeletonView beside it. By default the
// object that holds it goes with the end of the first round.
class SpineAnim : public engine::Component {
 public:
  // Set both, then call SetSkeletonData; before the first frame the call may be left out.
  engine::SkeletonData skeletonDataAsset;
  float TimeScale = 1;

  void SetSkeletonData();
  void SetAnimAudioClip(const engine::Clip& audio);  // sounds at the end of each round; none leaves the one before
  float GetAnimationLength() const;                  // seconds of a round; 0 for one that stands still
  void EnableDestroy(bool enable) { enableDestroy_ = enable; }

 protected:
  void OnStart() override;

 private:
  engine::Routine Load();
  void OnRoundComplete();

  engine::Ref<engine::SkeletonView> skeletonAnimation_;
  engine::Clip audioClip;
  bool enableDestroy_ = true;  // the parent object
  bool isInit = false;

  FIELDS(skeletonDataAsset, TimeScale, audioClip, enableDestroy_)
};
