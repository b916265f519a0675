#pragma once
// A chest that only friends can open: their keys fly into its three locks. Behind the third one the server tells what
// is in it.

#include "chests/LuckyViralKeyUI.h"
#include "engine/Picture.h"
#include "player/UserModel.h"
#include "popups/PopupBase.h"

class QJLanguageSupport;
namespace engine {
class Image;
class Label;
}  // namespace engine

class LuckyChestPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void OnPopupEnable() override;
  void OnPopupDisable() override;
  bool OnBack() override;

  void RefreshCards();      // from what the player has
  void OpenLock(int lock);  // 1 to 3: its key has come
  void OnViralClaimed(const Balance& won);

 private:
  void SetBusy(bool on);
  void OnReceipt(bool hasFailed);
  void UpdateRedDot();
  void ShowKeysLeft();
  void ShowLocks();
  void OnViralKeyUsed(int lock);
  void Claim();
  void ShowWon();  // what he has not collected is his as well

  // ---- Taps
  void OnChestCollectCliked();
  void OnSendKeysPressed();
  void ShowLuckyChestHelpPopup();

  int UsedKeys = 0, keysOnTheirWay_ = 0;
  bool isBusy_ = false;  // a key flies, or the server is asked what is in the chest: nothing closes it
  Balance won_;

  std::vector<engine::Ref<LuckyViralKeyUI>> slots_;
  std::vector<engine::Ref<engine::Image>> locks_;
  std::vector<engine::Sprite> lockPictures_;  // closed, open
  std::vector<engine::Ref<engine::Entity>> keys_;
  engine::Ref<engine::Entity> chest_, RedDot, connect_, card_, RewardLayer, RewardChips, RewardCash;
  engine::Ref<engine::Label> ChestFillBarProgressText, RewardChipsText, RewardCashText;
  engine::Ref<QJLanguageSupport> keysLeftText_;

  OPERATIONS(OnChestCollectCliked, OnSendKeysPressed, ShowLuckyChestHelpPopup)
  FIELDS(slots_, locks_, lockPictures_, keys_, chest_, RedDot, connect_, card_, RewardLayer, RewardChips, RewardCash,
         ChestFillBarProgressText, RewardChipsText, RewardCashText, keysLeftText_)
};
