#include "lobby/LobbyComponent.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "config/ConfigurationController.h"
#include "config/DownloadManager.h"
#include "engine/Button.h"
#include "engine/Template.h"
#include "foundation/DaruCache.h"
#include "foundation/Feedback.h"
#include "foundation/Numbers.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/ActionShowGenericPopup.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyHudComponent.h"
#include "lobby/LobbySteps.h"
#include "lobby/PopupController.h"
#include "lobby/PopupSteps.h"
#include "localisation/QJLanguageSupport.h"
#include "newgame/StartPopupSteps.h"
#include "protocol/NetworkController.h"
#include "protocol/RouterController.h"
#include "session/GameController.h"
#include "startup/LoginController.h"
#include "startup/PreloadController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"
#include "startup/UserController.h"

COMPONENT(LobbyComponent)
COMPONENT(LobbyComponentHolder)

namespace {

void Click() { SoundManager::Instance().PlaySound(SOUNDS::CLICK_1, SOUNDPOOL::COMMON); }

// Tells the player when he is.
bool IsOffline(const char* message) {
  if (!NetworkController::Instance().IsUserOffline()) return false;
  Run(ActionShowGenericPopup::Create("OFFLINE_TOKEN", message));
  return true;
}

}  // namespace

// ---- A visit

void LobbyComponent::OnStart() {
  SceneController& scenes = SceneController::Instance();
  if (const UserModel* user = UserController::GetCurrentUser(); user && user->IsDeleted) return OnPlayerLoaded(false);
  DaruCache::SetFirstLaunch(false);
  SoundManager::Instance().PlayBGMusic(SOUNDS::BACKGROUND, SOUNDPOOL::MUSIC, true);
  PopupController::Instance().HideAllActivePopups();
  scenes.RunQueuedActions(scenes.currentScene());
  if (UserController::Instance().UserFetchComplete())
    ActionController::Instance().RunActionInNextFrame(ActionOnPlayerLoaded::Create());
  else
    OnPlayerLoaded(false);
  ShowFBLogin();
  scenes.MarkSceneLoaded();
  // The router may have sent him away during a game.
  if (RouterController::HasInstance() && RouterController::Instance().IsRouterKicked())
    Run(ActionShowDisconnectPopup::Create());
  After("stable", 0.1, [] { PreloadController::OnLobbySceneStable(); });
  scenes.RunQueuedActionsOnSceneLoadComplete(scenes.currentScene());
  DownloadManager::Instance().MarkInGame(false);
}

void LobbyComponent::OnPlayerLoaded(bool fetchComplete) {
  if (const UserModel* user = UserController::GetCurrentUser(); user && user->IsDeleted)
    return LoginController::Instance().OnLogout(false);
  ShowFBLogin();
  if (!SessionController::Instance().OnlineLoginInProgress()) UserController::Instance().CheckAndInitiatePrivateJoin();
  if (fetchComplete) ActionController::Instance().RunQueuedActionOnUserLoad();
}

// ---- Games

void LobbyComponent::OnlineStartgamepopup() {
  Telemetry::Count({"button", 1, "lobby_mode", "Online", "", "parcheesi"});
  Click();
  if (!IsOffline("ONLINE_MSG_TOKEN")) Run(ActionShowOnlineGamePopup::Create(RuleType::PARCHEESI, GameType::NONE));
}

void LobbyComponent::OnComputerGamePressed() {
  Telemetry::Count({"button", 1, "lobby_mode", "Computer"});
  Click();
  Run(ActionShowOnlineGamePopup::CreateOffline());
}

void LobbyComponent::ShowSpinner(RuleType) { Utils::ShowSpinner(OnlineButton); }

void LobbyComponent::RemoveOnlineSpinner() {
  Utils::HideSpinner(OnlineButton);
  Utils::HideSpinner(FBLoginButton);
}

// ---- The social network

void LobbyComponent::ShowFBLogin() {
  const UserModel* user = UserController::GetCurrentUser();
  FBLoginButton->SetActive(user && user->Snid == 0);
  const std::int64_t coins = ConfigurationController::Instance().BaseConfiguration().fbConnectedExtraChips;
  FBCoinText->UpdateTokenAndRefresh("GET_TXT_TOKEN", {{"NUM", Utils::GetLocaleNumber(coins, {.compressToK = true})}});
}

void LobbyComponent::OnFBginLoginlicked() {
  constexpr double kLongest = 40;  // s
  Telemetry::Count({"button", 1, "lobby_fb_button", "login"});
  Telemetry::Count({"lobby", 1, "fblogin"});
  Click();
  if (IsOffline("OFFLINE_MSG_TOKEN")) return;
  Utils::ShowSpinner(FBLoginButton);
  LoginController::Instance().StartLogin(LoginModes::LOGIN_FACEBOOK);
  After("fb timeout", kLongest, [] { Telemetry::Count({"fb_connect", 1, "lobby_scene", "timeout"}); });
  SceneController::Instance().MarkSceneLoading();
}

void LobbyComponent::ResetFBButton() { Utils::HideSpinner(FBLoginButton); }

// ---- Steps

namespace {

template <class F>
ActionPtr AtLobby(const char* name, F function) {
  return AtOnce(name, [=](LobbyComponentHolder& lobby) { function(*lobby.GetLobbyComponent()); });
}

}  // namespace

ActionPtr ActionOnPlayerLoaded::Create() {
  return AtLobby("ActionOnPlayerLoaded", [](LobbyComponent& lobby) {
    lobby.OnPlayerLoaded(true);
    ActionController::Instance().RunActionInNextFrame(ActionUpdateLobbyHud::Create(-1));
    // A game that has waited for the player's document.
    GameController& game = GameController::Instance();
    if (game.IsJoiningRoom() && game.GetCurrentLiveServerAddress(0).empty()) game.RetryJoin(false);
  });
}

ActionPtr ActionShowLobbySpinner::Create(RuleType ruleType) {
  return AtLobby("ActionShowLobbySpinner", [ruleType](LobbyComponent& lobby) { lobby.ShowSpinner(ruleType); });
}

ActionPtr ActionHideLobbySpinner::Create() {
  return AtLobby("ActionHideLobbySpinner", [](LobbyComponent& lobby) { lobby.RemoveOnlineSpinner(); });
}

ActionPtr ActionResetFBButton::Create() {
  return AtLobby("ActionResetFBButton", [](LobbyComponent& lobby) { lobby.ResetFBButton(); });
}
