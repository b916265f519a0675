#pragma once
// The piggy bank itself, and the reminder that its time is almost over.

#include "actions/IAction.h"
#include "popups/PopupBase.h"

class ToggleSlider;
namespace engine {
class Animator;
class Label;
}  // namespace engine

// He sees what is in it, pays and breaks it. While it is open the counters of the lobby stand above it, where the coins
// fly to. Those that he has paid for are his in any case, at the latest as it closes.
class PiggyBankPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override { OnPopupInitialize(); }
  void OnPopupInitialize();  // also when the server has told something new
  void OnPopupDisable() override;
  bool OnBack() override;

  void ShowCongratulationLayer();           // it is paid for
  void Break();                             // the coins fly to the counters, and it closes by itself
  void PaymentThroughPiggyPurchasePopup();  // asks for the payment by itself

  void OnBackClick();  // the popup closes by itself
  void OnInfoButtonClick();
  void OnPiggyBankUnlockClick();  // pay
  void OnPiggyBankBreakClick();
  void TogglePiggySetting();
  void EndLastPiggyBreakAndKickUser();  // with a word about the server

  const engine::Ref<engine::Entity>& HudPlace() const { return HudTransform; }

 private:
  void refreshUI();
  void ShowSwitch();
  void ResetTimer();
  void OnPurchaseDone(bool completed);
  void ForgetPurchase();
  engine::Routine PourCoins();

  engine::Ref<engine::Entity> PiggyBankLayer, PiggyBankUnlockedLayer;  // the price, and what follows it
  engine::Ref<engine::Entity> PriceButton, PiggyTimerLayer, HudTransform;
  engine::Ref<engine::Entity> PiggyBankCoinBase;  // from where the coins fly
  engine::Ref<engine::Label> PiggyBalance, Price, PiggyTimerText;
  engine::Ref<engine::Animator> piggy_;  // and what lies around it
  engine::Ref<ToggleSlider> PiggyToggleButton;

  engine::RoutineHandle coinFlyRoutine_;
  ActionPtr coinFlyAction_;

  OPERATIONS(OnBackClick, OnInfoButtonClick, OnPiggyBankUnlockClick, OnPiggyBankBreakClick, TogglePiggySetting,
             EndLastPiggyBreakAndKickUser)
  FIELDS(PiggyBankLayer, PiggyBankUnlockedLayer, PriceButton, PiggyTimerLayer, HudTransform, PiggyBankCoinBase,
         PiggyBalance, Price, PiggyTimerText, piggy_, PiggyToggleButton)
};

class PiggyTimerBreakPopup : public PopupBase {
 public:
  void OnClickBreakNow();

  OPERATIONS(OnClickBreakNow)
};
