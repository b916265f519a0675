#pragma once
// Shows the rewards that the last season still owes the player.

#include "engine/Template.h"
#include "popups/PopupBase.h"

class ColorButton;
struct VorlPassUncollectedRewards;

class VorlPassUncollectedRewardPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  void HideWhenTaken();
  void onCollectButtonClicked();

  engine::Ref<engine::Entity> UncollectedRewardViewProxy;  // rows of two cards
  engine::Ref<ColorButton> CollectButton;
  engine::Template card_, row_;

  FIELDS(UncollectedRewardViewProxy, CollectButton, card_, row_)
  OPERATIONS(onCollectButtonClicked)
};
