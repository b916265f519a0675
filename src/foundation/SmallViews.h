#pragma once
// Small behaviours that templates put on their objects.

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Entity.h"

// Turns about the upright axis.
class Rotate : public engine::Component {
 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  engine::Vec3 angle_;  // degrees, in the world
};

// Shows what an easing looks like, again and again.
class SimpleEasingAnimation : public engine::Component {
 protected:
  void OnStart() override;
};

// Switches its object off when that has been seen long enough, in one go or in several.
class AutoHide : public engine::Component {
 public:
  float SecondsToShow() const { return secondsToShow_; }
  void SetSecondsToShow(float seconds) { secondsToShow_ = seconds; }
  engine::Callback<> OnHide;

 protected:
  void OnFrame() override;

 private:
  float secondsToShow_ = 8;
  float currentTimePassed_ = 0;

  FIELDS(secondsToShow_)
};

// Backgrounds that come and go with their owner, whoever else shows them.
class BGArrayEnabler : public engine::Component {
 protected:
  void OnEnable() override { Show(true); }
  void OnDisable() override { Show(false); }

 private:
  void Show(bool shown);

  std::vector<engine::Ref<engine::Entity>> bgImage_;

  FIELDS(bgImage_)
};
class BGEnabler : public BGArrayEnabler {};

// Thins the outline of signs that the label beside it takes from another font, as it does with those of currencies.
class RupeeHackFix : public engine::Component {
 protected:
  void OnEnable() override;
};

// Hands the events of animation clips to the screen that owns the animation.
class AnimEvent : public engine::Component {
 public:
  engine::Callback<const std::string&> OnAnimationEvent;
  void OnAnimEvent(const std::string& eventName) { OnAnimationEvent(eventName); }

  OPERATIONS(OnAnimEvent)
};
