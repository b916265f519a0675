#pragma once
// The root of the lobby: what is due on each visit, and the ways into a game.

#include "foundation/Enums.h"
#include "startup/SceneComponent.h"

class QJLanguageSupport;

class LobbyComponent : public SceneComponent {
 public:
  // Asks everything that the lobby shows; again when the player's document has come meanwhile.
  void OnPlayerLoaded(bool fetchComplete);

  // ---- Games
  void OnlineStartgamepopup();
  void OnComputerGamePressed();
  void ShowSpinner(RuleType ruleType);  // on the button of such games
  void RemoveOnlineSpinner();

  // ---- The social network
  void OnFBginLoginlicked();
  void ResetFBButton();

 protected:
  void OnStart() override;

 private:
  void ShowFBLogin();

  engine::Ref<engine::Entity> OnlineButton, FBLoginButton;
  engine::Ref<QJLanguageSupport> FBCoinText;

  FIELDS(OnlineButton, FBLoginButton, FBCoinText)
  OPERATIONS(OnlineStartgamepopup, OnComputerGamePressed, OnFBginLoginlicked)
};
