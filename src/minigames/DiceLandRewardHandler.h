#pragma once
// The dice for a season that is done: collected, and then put on.

#include "engine/Entity.h"
#include "popups/PopupBase.h"

namespace engine {
class Label;
}
class ItemStage;

class DiceLandRewardHandler : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;
  bool OnBack() override { return collectButton->IsActive(); }

 private:
  void OnClickCollect();
  void OnClickEquip();
  void CollectDice();  // at the server, for a layout that asks for it
  void Equip();

  engine::Ref<ItemStage> DiceLandDicePrefab;
  engine::Ref<engine::Label> diceDescriptionText;
  engine::Ref<engine::Entity> exitButton, collectButton, equipButton;
  bool isEquipping_ = false;

  OPERATIONS(OnClickCollect, OnClickEquip, CollectDice)
  FIELDS(DiceLandDicePrefab, diceDescriptionText, exitButton, collectButton, equipButton)
};
