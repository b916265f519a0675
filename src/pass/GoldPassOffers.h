#pragma once
// Two popups that offer the gold pass by themselves.

#include "popups/PopupBase.h"

namespace engine {
class Image;
class Label;
}  // namespace engine
class NameInGold;

// A new season has begun.
class GoldPassNewSeasonPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  void OnClickActivate();
  void OnClose();
  void SendButtonStat(const char* buttonName) const;

  engine::Ref<engine::Entity> maskNode;  // where the art goes
  engine::Ref<NameInGold> nameInGold;

  FIELDS(maskNode, nameInGold)
  OPERATIONS(OnClickActivate, OnClose)
};

// He has come far without it.
class GoldPassValuePopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;

 private:
  void OnClickBuyNow();
  void OnClose();

  engine::Ref<engine::Image> milestoneAssets;  // what he would have, growing with his tier
  engine::Ref<engine::Label> PriceText;
  engine::Ref<NameInGold> nameInGold;

  FIELDS(milestoneAssets, PriceText, nameInGold)
  OPERATIONS(OnClickBuyNow, OnClose)
};
