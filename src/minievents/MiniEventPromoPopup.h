#pragma once
// The closed vault: counts down to the event, lets the player in, and stands open once he has its grand reward.

#include "popups/PopupBase.h"

class MiniEventGround;
namespace engine {
class Image;
class Label;
}  // namespace engine

class MiniEventPromoPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;
  void UpdateView();  // from the event as it is
  void TryUnlockMiniEvents();

 private:
  void ShowTime();

  engine::Ref<MiniEventGround> ground_;
  engine::Ref<engine::Image> HeaderImage, KeyImage, door_;
  engine::Ref<engine::Entity> promoLayer, chestLayer, UnlockButton, LoaderTransform;
  engine::Ref<engine::Label> StartsInText;
  std::string eventId_, statsView_;  // for which it is built, and what was counted as shown
  bool hasTried_ = false;            // to let him in by itself

  OPERATIONS(TryUnlockMiniEvents)
  FIELDS(ground_, HeaderImage, KeyImage, door_, promoLayer, chestLayer, UnlockButton, LoaderTransform, StartsInText)
};
