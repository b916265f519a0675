#include "lobby/LobbyPopups.h"

#include "actions/AbstractAction.h"
#include "ads/AdSteps.h"
#include "ads/AdsController.h"
#include "ads/ConsentManagementController.h"
#include "ads/Film.h"
#include "config/ExperimentController.h"
#include "engine/Template.h"
#include "foundation/Clock.h"
#include "foundation/DaruCache.h"
#include "lobby/LobbyAds.h"
#include "lobby/PopupController.h"
#include "player/UserController.h"
#include "protocol/NetworkController.h"
#include "sdk/InAppReview.h"
#include "session/GameController.h"
#include "startup/SceneController.h"
#include "store/NoAdsController.h"
#include "store/StoreSteps.h"

COMPONENT(LobbyPopups)

namespace {

constexpr int kForm = 2, kPopupBeforeForm = 3;
int Variant(const char* experiment) { return ExperimentController::Instance().GetVariantForExperiment(experiment); }
int ConsentVariant() { return Variant(ExperimentNames::PARCHISI_CURATED_ADS_CONSENT); }

}  // namespace

void LobbyPopups::ShowInTurn(const ActionPtr& popup) { Start(ShowOnItsTurn(popup)); }

// Waits by itself: steps that are stopped, as for a table that doesn't come, take no offer with them.
engine::Routine LobbyPopups::ShowOnItsTurn(ActionPtr popup) {
  co_await engine::Until([this] {
    return IsEnabled() && SceneController::Instance().IsLobbyLoaded() && !GameController::Instance().IsJoiningRoom() &&
           !PopupController::Instance().IsAnyPopupActive() && !engine::FindObject<Film>();
  });
  Run(popup);
}

void LobbyPopups::CheckAndShowStarterPackPopup() {
  UserModel* user = UserController::GetCurrentUser();
  const engine::DateTime now = engine::Time::LocalNow();
  if (!user || !user->ShowStarterPack || !user->starterPack || !user->canShowStarterPackPopup) return;
  if (DaruCache::StarterPackPopupSchedule() > now || UserController::Instance().ShouldDelayLobbyNotifs()) return;
  if (PopupController::Instance().IsAnyPopupActive()) return;
  user->ShowStarterPack = false;
  constexpr std::int64_t day = 86'400'000;
  DaruCache::SetStarterPackPopupSchedule(engine::DateTime::FromEpoch(now.ToEpoch() + day));
  ShowInTurn(ActionShowStarterPackPromo::Create());
}

void LobbyPopups::CheckAndShowNoAdsPopup() {
  if (!UserController::Instance().UserFetchComplete() || NetworkController::Instance().IsUserOffline()) return;
  ShowInTurn(AtOnce("CheckAndShowNoAdsPopup", [] { NoAdsController::Instance().CheckAndShowNoAdsPopup(); }));
}

void LobbyPopups::CheckAndShowCashOnAdsPopup() {
  ShowInTurn(AtOnce("CheckAndShowCashOnAdsPopup", [] {
    constexpr float kDay = 86'400;  // s
    const std::int64_t now = Utils::SecondsNow();
    const float days = static_cast<float>(now - DaruCache::CashOnAdsPopupShownTime()) / kDay;
    const bool isOn = LobbyAds::IsCashOn() && Variant(ExperimentNames::CASH_ON_ADS_SURFACING) > 1;
    if (!isOn || NetworkController::Instance().IsUserOffline() || days < AdsController::Instance().CashOnAdsCoolDown)
      return;
    DaruCache::SetCashOnAdsPopupShownTime(static_cast<int>(now));
    Run(ActionShowWatchAdsAutoPopup::Create(AdsController::RewardedPlacements::CASH_ON_ADS));
  }));
}

// No ad follows the question for a review.
void LobbyPopups::CheckAndShowRatingPopupAndInterstitial() {
  UserController& users = UserController::Instance();
  if (!users.ShouldShowInAppRatingPopupOnLobbyLoad) return;
  InAppReview::ShowTheReview();
  users.ShouldShowInAppRatingPopupOnLobbyLoad = users.ShouldShowAdsOnLobbyLoad = false;
}

// ---- Whether ads may know him

void LobbyPopups::CheckAndRequestAdsConsent() { Start(AskForConsent()); }

engine::Routine LobbyPopups::AskForConsent() {
  co_await engine::Until(
      [] { return UserController::Instance().UserFetchComplete() && SceneController::Instance().IsLobbyLoaded(); });
  co_await engine::EndOfFrame();
  ConsentManagementController& consent = ConsentManagementController::Instance();
  if (ConsentVariant() < kForm) co_return;
  if (consent.ConsentFetched()) co_return ShowCmpForm();
  consent.FetchConsent({this, [this](ConsentGrantStatus, ConsentStatusCode, bool) { ShowCmpForm(); }});
}

void LobbyPopups::ShowCmpForm() {
  ConsentManagementController& consent = ConsentManagementController::Instance();
  if (!consent.ShouldRequestConsent() || !SceneController::Instance().IsInLobby()) return;
  if (ConsentVariant() == kPopupBeforeForm) return ShowInTurn(ActionShowConsentPopUp::Create());
  if (ConsentVariant() == kForm) consent.AskPlayer();
}
