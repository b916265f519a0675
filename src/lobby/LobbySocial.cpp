#include "lobby/LobbySocial.h"

#include "config/ConfigurationController.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "foundation/Telemetry.h"
#include "localisation/QJLanguageSupport.h"
#include "player/UserController.h"
#include "popups/Taps.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"

COMPONENT(LobbySocial)

void LobbySocial::ShowFBLogin() {
  const UserModel* user = UserController::GetCurrentUser();
  FBLoginButton->SetActive(user && user->Snid == 0);
  const std::int64_t coins = ConfigurationController::Instance().BaseConfiguration().fbConnectedExtraChips;
  fbCoinText_->UpdateTokenAndRefresh("GET_TXT_TOKEN", {{"NUM", Utils::GetLocaleNumber(coins, {.compressToK = true})}});
}

void LobbySocial::OnFBginLoginlicked() {
  constexpr double kLongest = 40;  // s
  Telemetry::Count({"button", 1, "lobby_fb_button", "login"});
  Telemetry::Count({"lobby", 1, "fblogin"});
  Taps::Click();
  if (Taps::IsOffline()) return;
  Utils::ShowSpinner(FBLoginButton);
  SceneController::Instance().MarkSceneLoading();
  LoginController::Instance().StartLogin(LoginModes::LOGIN_FACEBOOK);
  After("fb timeout", kLongest, [] { Telemetry::Count({"fb_connect", 1, "lobby_scene", "timeout"}); });
}

void LobbySocial::ResetFBButton() { Utils::HideSpinner(FBLoginButton); }

void LobbySocial::AskForLogin() {
  if (Taps::IsOffline()) return;
  const auto logOut = [] {
    Telemetry::Count({"button", 1, "force_logout_fb_button", "logout"});
    LoginController::Instance().OnLogout(false);
  };
  Run(ActionShowGenericPopup::Create(
      "LOGOUT", "Please re-login using your Facebook account to update your friends list in the game",
      {.primary = {this, logOut}, .primaryButtonText = "LOGOUT", .showClose = false, .backButtonClose = false}));
}
