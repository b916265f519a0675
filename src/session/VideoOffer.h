#pragma once
// On the card of the player of this device: a video doubles what he has won, or brings back what he has lost. The lobby
// shows it.

#include "engine/Component.h"

class VideoOffer : public engine::Component {
 public:
  void Offer(bool isEligible, std::int64_t reward);  // nothing while there is no video
  void Hide();
  void Restore();  // after it was hidden for a picture

  void OnDoubleupPressed();
  void OnRecoverCoinsPressed();

 private:
  engine::Ref<engine::Entity> DoubleupTooltip, RecoverTooltip;
  std::int64_t reward_ = 0;
  bool isOffered_ = false;

  OPERATIONS(OnDoubleupPressed, OnRecoverCoinsPressed)
  FIELDS(DoubleupTooltip, RecoverTooltip)
};
