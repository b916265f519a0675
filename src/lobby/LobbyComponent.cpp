#include "lobby/LobbyComponent.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "config/DownloadManager.h"
#include "engine/Template.h"
#include "foundation/DaruCache.h"
#include "foundation/SoundManager.h"
#include "lobby/LobbyAds.h"
#include "lobby/LobbyCampaign.h"
#include "lobby/LobbyChests.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyEvents.h"
#include "lobby/LobbyFeatures.h"
#include "lobby/LobbyHudComponent.h"
#include "lobby/LobbyModes.h"
#include "lobby/LobbyPopups.h"
#include "lobby/LobbySocial.h"
#include "lobby/LobbySteps.h"
#include "lobby/PopupController.h"
#include "lobby/PopupSteps.h"
#include "protocol/RouterController.h"
#include "session/GameController.h"
#include "startup/LoginController.h"
#include "startup/PreloadController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"
#include "startup/UserController.h"

COMPONENT(LobbyComponent)
COMPONENT(LobbyComponentHolder)

// ---- A visit

void LobbyComponent::OnStart() {
  SceneController& scenes = SceneController::Instance();
  if (const UserModel* user = UserController::GetCurrentUser(); user && user->IsDeleted) return OnPlayerLoaded(false);
  SoundManager::Instance().PlayBGMusic(SOUNDS::BACKGROUND, SOUNDPOOL::MUSIC, true);
  PopupController::Instance().HideAllActivePopups();
  scenes.RunQueuedActions(scenes.currentScene());
  DaruCache::SetFirstLaunch(false);
  Popups->CheckAndShowStarterPackPopup();
  Popups->checkAndShowEventEndRewards();
  Ads->OnRewardedVideoAdClosed(false);
  if (UserController::Instance().UserFetchComplete())
    ActionController::Instance().RunActionInNextFrame(ActionOnPlayerLoaded::Create());
  else
    OnPlayerLoaded(false);
  Ads->RegisterAdsCallback();
  Social->ShowFBLogin();
  Popups->CheckAndShowPiggyResetTimerPopup();
  scenes.MarkSceneLoaded();
  // The router may have sent him away during a game.
  if (RouterController::HasInstance() && RouterController::Instance().IsRouterKicked())
    Run(ActionShowDisconnectPopup::Create());
  After("stable", 0.1, [] { PreloadController::OnLobbySceneStable(); });
  Events->ResetMiniEventAnimation();
  Events->AddLobbyVorlPassBtn();
  scenes.RunQueuedActionsOnSceneLoadComplete(scenes.currentScene());
  DownloadManager::Instance().MarkInGame(false);
}

void LobbyComponent::OnPlayerLoaded(bool fetchComplete) {
  if (const UserModel* user = UserController::GetCurrentUser(); user && user->IsDeleted)
    return LoginController::Instance().OnLogout(false);
  Social->ShowFBLogin();
  Features->CheckAndActivateDiceJackpotButton();
  Features->CheckAndActivateStarterPackButton();
  Features->CheckAndActivatePiggyBankButton();
  Features->CheckAndEnableDailyChallengeButton();
  Chests->CheckAndActivateChestSlots();
  Features->CheckAndShowInviteButton();
  Features->CheckAndShowLobbyVideobanner();
  Features->CheckAndSetRuvurarAredeLobbyButton();
  Events->AddLobbyEventBtn();
  Events->AddLobbyMiniEventBtn();
  Events->AddDiceLandButton();
  Popups->checkAndShowEventEndRewards();
  Popups->CheckAndShowMiniEventUncollectedRewards();
  if (!SessionController::Instance().OnlineLoginInProgress()) UserController::Instance().CheckAndInitiatePrivateJoin();
  Popups->CheckAndShowLevelUpPopup();
  Popups->CheckAndShowRatingPopupAndInterstitial();
  Popups->CheckAndShowNoAdsPopup();
  Popups->CheckAndShowDiceLandIntroPopup(fetchComplete || UserController::Instance().UserFetchComplete());
  Ads->CheckAndShowAdsMilestonePopup();
  Ads->CheckAndShowCashOnAds();
  Features->CheckAndUpdateHatTrickButton();
  Campaign->CheckAndUpdateClevertapButton();
  if (fetchComplete) ActionController::Instance().RunQueuedActionOnUserLoad();
}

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

ActionPtr ActionHideLobbySpinner::Create() {
  return AtLobby("ActionHideLobbySpinner", [](LobbyComponent& lobby) {
    lobby.Modes->RemoveOnlineSpinner();
    lobby.Social->ResetFBButton();
  });
}

ActionPtr ActionResetFBButton::Create() {
  return AtLobby("ActionResetFBButton", [](LobbyComponent& lobby) { lobby.Social->ResetFBButton(); });
}
