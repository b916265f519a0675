#pragma once
// The login by a social network, for those who have none yet.

#include "engine/Component.h"

class QJLanguageSupport;

class LobbySocial : public engine::Component {
 public:
  void ShowFBLogin();  // where he has none
  void OnFBginLoginlicked();
  void ResetFBButton();
  void AskForLogin();  // the network has forgotten him

 private:
  engine::Ref<engine::Entity> FBLoginButton;
  engine::Ref<QJLanguageSupport> fbCoinText_;

  FIELDS(FBLoginButton, fbCoinText_)
  OPERATIONS(OnFBginLoginlicked)
};
