#pragma once
// The row of small buttons, five on a page, each above a tab. Those that are switched off leave no gap; a few stand in
// the middle. Of several speech bubbles one is seen at a time, first of all a hint of the tutorial; the next one has
// its turn when that goes.

#include <vector>

#include "engine/Entity.h"

class BannerScrollSnap;

class FeatureShelf : public engine::Component {
 public:
  void TurnTo(const engine::Entity& button);
  void TurnToBadge();  // or to the hint, where there is one; else the first badge, else the first page
  void ShowHint(const engine::Ref<engine::Entity>& hint);

 protected:
  void OnLateFrame() override;

 private:
  std::vector<engine::Ref<engine::Entity>> Shown() const;
  void Arrange();

  std::vector<engine::Ref<engine::Entity>> buttons_, pages_, dots_, bubbles_;
  engine::Ref<BannerScrollSnap> carousel_;
  std::vector<engine::Ref<engine::Entity>> shown_;
  engine::Ref<engine::Entity> hint_;

  FIELDS(buttons_, pages_, dots_, bubbles_, carousel_)
};
