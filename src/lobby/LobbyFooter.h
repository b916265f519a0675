#pragma once
// The tabs below the lobby. Each opens a popup, and is marked while that is there; then the home one is again.

#include "popups/PopupController.h"

class LobbyFooterButton;

class LobbyFooter : public engine::Component {
 public:
  // ---- Tabs, some of them also by links and other features
  void OnClickHome();
  void OnInventoryButtonClicked();
  bool ShowInventory();  // also to who is offline
  void OnFriendsClicked();
  void ShowNewStorePopup();
  void OnJackpotclicked();
  void ShowDiceJackpotPopup();
  void OnDiceLandClicked();
  void EnterDiceLand(bool isInvited = false);  // once its looks are there
  void OnCommingSoonClicked();

  // ---- The last place has one of these, or says that one is to come.
  void EnableJackpotButton(bool enable);
  void EnableDiceLandButton(bool enable);

  void OnFooterPopupClosed();
  void CheckAndShowNotifi();  // badges and the shine of the store

 protected:
  void OnStart() override;

 private:
  using Tab = engine::Ref<LobbyFooterButton>;

  void GoHome();
  void ShowGame(const Tab& game);
  void LockDiceLand(bool isLocked);
  void ResetButtons();
  bool ShowFooterPopUp(int popup);
  bool IsOffline();
  engine::Routine ShowDiceLand(bool isInvited);
  bool ShowNewItems();  // whether there are any

  Tab Home, Inventory, Friends, Store, Jackpot, ComingSoon, DiceLand;
  std::vector<PopupController::Popup> watched_;  // whose closing it hears
  engine::RoutineHandle diceLand_;               // is on its way

  FIELDS(Home, Inventory, Friends, Store, Jackpot, ComingSoon, DiceLand)
  OPERATIONS(GoHome, OnInventoryButtonClicked, OnFriendsClicked, ShowNewStorePopup, OnJackpotclicked, OnDiceLandClicked,
             OnCommingSoonClicked)
};
