#include "lobby/LobbyPopups.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "engine/Template.h"
#include "lobby/PopupController.h"
#include "sdk/InAppReview.h"
#include "session/GameController.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"

COMPONENT(LobbyPopups)

void LobbyPopups::ShowInTurn(const ActionPtr& popup) {
  const engine::Ref<LobbyPopups> visit = this;
  const auto isItsTurn = [visit] {
    return !visit || (SceneController::Instance().IsLobbyLoaded() && !GameController::Instance().IsJoiningRoom() &&
                      !PopupController::Instance().IsAnyPopupActive());
  };
  ActionController::Instance().RunActionOnCondition(AtOnce("ShowInTurn",
                                                           [=] {
                                                             if (visit) Run(popup);
                                                           }),
                                                    isItsTurn);
}

// No ad follows the question for a review.
void LobbyPopups::CheckAndShowRatingPopupAndInterstitial() {
  UserController& users = UserController::Instance();
  if (!users.ShouldShowInAppRatingPopupOnLobbyLoad) return;
  InAppReview::ShowTheReview();
  users.ShouldShowInAppRatingPopupOnLobbyLoad = users.ShouldShowAdsOnLobbyLoad = false;
}
