#pragma once
// The next tier of the season pass for cash.

#include "popups/PopupBase.h"

namespace engine {
class Label;
}
class ColorButton;

class VorlPassSkipTierPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;

 private:
  void OnSkipTierClicked();
  void onClose();

  bool isAsking_ = false;  // also while it is closed; each answer costs a tier
  engine::Ref<engine::Label> CashText, Question, From, To;
  engine::Ref<ColorButton> SkipTierButton;

  FIELDS(CashText, Question, From, To, SkipTierButton)
  OPERATIONS(OnSkipTierClicked, onClose)
};
