#pragma once
// The popups that come by themselves as the player enters the lobby.

#include <functional>

#include "actions/IAction.h"
#include "engine/Component.h"

class LobbyPopups : public engine::Component {
 public:
  // As soon as the lobby is there, the server has answered and nothing is open, so they come one at a time, in the
  // order of these calls, and between two of them he can begin something else. Those that are still to come when he
  // leaves the lobby don't come. While this is disabled, none comes.
  void ShowInTurn(const ActionPtr& popup) { Start(ShowOnItsTurn(popup)); }
  void ShowNext(const ActionPtr& popup) { Start(ShowBeforeOthers(popup)); }  // what follows from the last one
  // None comes meanwhile: what he has asked for needs a moment.
  void LeaveWayFor(const std::function<bool()>& isThere) { Start(WaitFor(isThere)); }

  void CheckAndShowStarterPackPopup();  // after a game, once a day
  void CheckAndShowNoAdsPopup();
  void CheckAndShowCashOnAdsPopup();  // once in as many days as the server says
  void CheckAndShowRatingPopupAndInterstitial();
  void CheckAndRequestAdsConsent();  // once the player is known

 private:
  engine::Routine ShowOnItsTurn(ActionPtr popup);
  engine::Routine ShowBeforeOthers(ActionPtr popup);
  engine::Routine WaitFor(std::function<bool()> isThere);
  bool IsWayFree();
  engine::Routine AskForConsent();
  void ShowCmpForm();

  double freeFrom_ = 0;  // s of game time
  int first_ = 0;        // for which the others wait
};
