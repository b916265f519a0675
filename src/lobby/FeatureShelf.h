#pragma once
// The row of small buttons, five on a page, each above a tab. Those that are switched off leave no gap; a few stand in
// the middle. Of several speech bubbles one is seen at a time; the next one has its turn when that goes.

#include <vector>

#include "engine/Entity.h"

class BannerScrollSnap;

class FeatureShelf : public engine::Component {
 public:
  void TurnTo(const engine::Entity& button);
  void TurnToBadge();  // the first one, else to the first page

 protected:
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  std::vector<engine::Ref<engine::Entity>> Shown() const;
  void Arrange();

  std::vector<engine::Ref<engine::Entity>> buttons_, pages_, dots_, bubbles_;
  engine::Ref<BannerScrollSnap> carousel_;
  std::vector<engine::Ref<engine::Entity>> shown_;

  FIELDS(buttons_, pages_, dots_, bubbles_, carousel_)
};
