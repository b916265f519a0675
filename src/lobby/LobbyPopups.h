#pragma once
// The popups that come by themselves as the player enters the lobby.

#include "actions/IAction.h"
#include "engine/Component.h"

class LobbyPopups : public engine::Component {
 public:
  // As soon as the lobby is there and nothing is open, so they come one at a time, in the order of these calls. Those
  // that are still to come when the player leaves the lobby don't come. While this is disabled, none comes.
  void ShowInTurn(const ActionPtr& popup);

  void CheckAndShowStarterPackPopup();  // after a game, once a day
  void CheckAndShowNoAdsPopup();
  void CheckAndShowCashOnAdsPopup();  // once in as many days as the server says
  void CheckAndShowRatingPopupAndInterstitial();
  void CheckAndRequestAdsConsent();  // once the player is known

 private:
  engine::Routine ShowOnItsTurn(ActionPtr popup);
  engine::Routine AskForConsent();
  void ShowCmpForm();
};
