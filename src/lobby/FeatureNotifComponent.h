#pragma once
// The badge of a feature in the lobby: green with what there is to take, else red with what there is to see. Whether it
// may show at all is up to the LobbyNotificationController.

#include "engine/Component.h"
#include "foundation/Enums.h"

namespace engine {
class Label;
}

class FeatureNotifComponent : public engine::Component {
 public:
  // A negative count changes nothing.
  void SetGreenCount(int count);
  void SetRedCount(int count);
  void IncreaseGreenCount(int count) { SetGreenCount(greenCount_ + count); }
  void IncreaseRedCount(int count) { SetRedCount(redCount_ + count); }
  bool IsShown() const;  // with a count
  void SetPawnmereFeature(PawnmereFeature feature) { feature_ = feature; }

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void SetCount(int& held, int count);
  void OnFeatureUpdated(PawnmereFeature feature, bool added);
  void OnFeatureConvertedToRed(PawnmereFeature feature);
  void ShowAllowed(bool allowed);
  void Redraw();

  PawnmereFeature feature_ = PawnmereFeature::NONE;
  engine::Ref<engine::Entity> greenDot_, redDot_;
  engine::Ref<engine::Label> txtCount_;
  int greenCount_ = 0, redCount_ = 0;
  bool convertedToRed_ = false;  // there are no green ones for this player

  FIELDS(feature_, greenDot_, redDot_, txtCount_)
};
