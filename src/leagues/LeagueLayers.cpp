#include "leagues/LeagueLayers.h"

#include "config/CountriesConfiguration.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "foundation/Clock.h"
#include "foundation/Constants.h"
#include "foundation/Telemetry.h"
#include "leagues/LeaderboardController.h"
#include "lobby/GameTypeController.h"
#include "localisation/QJLanguageSupport.h"
#include "newgame/StartPopupSteps.h"
#include "popups/PopupComponent.h"
#include "popups/Taps.h"
#include "profile/Flag.h"

COMPONENT(LeagueCooldownPopup)
COMPONENT(LeagueAssignedPopup)

void LeagueCooldownPopup::SetCoolDownInfo(const LeaguePlayerInfo* last, LeagueZoneType zone,
                                          const engine::Sprite& badge, const std::string& leaderboardType) {
  const bool isCountry = leaderboardType == LeaderboardType::COUNTRY;
  flag_->entity().SetActive(isCountry);
  CountryName->entity().SetActive(isCountry);
  if (isCountry) {
    const Country& country = LeaderboardController::Instance().GetCountry();
    flag_->SetFlag(country.id);
    CountryName->SetText(country.GetName());
  }
  Badge->SetSprite(badge);
  Badge->entity().SetActive(badge && !isCountry);
  AssignedLayer->SetActive(last);
  if (!last) return;
  LastStandingZoneCard->entity().SetActive(leaderboardType.empty());
  if (leaderboardType.empty()) LastStandingZoneCard->SetInfo({.cardType = LeagueCardType::ZoneCard, .zoneType = zone});
  LastStandingInfoCard->SetInfo({*last, LeagueCardType::PlayerCard, zone}, leaderboardType);
}

void LeagueCooldownPopup::ShowTimeLeft(std::int64_t seconds) {
  TimerText->SetText(Utils::FormatTwoTime(std::max<std::int64_t>(0, seconds)));
}

void LeagueAssignedPopup::SetInfo(const engine::Sprite& badge, const char* messageToken) {
  badge_->SetSprite(badge);
  Write(*PlayToAssignMessage, messageToken);
}

void LeagueAssignedPopup::OnPlayPressed() {
  Telemetry::Count({"button", 1, "LeagueRankingAssignPopup", "onPlayNowPressed"});
  Taps::Click();
  PopupController::Instance().HidePopup(entity().GetInParents<PopupComponent>());
  const bool isDaru = GameTypeController::Instance().GameTypeIsDaru();
  Run(ActionShowOnlineGamePopup::CreateOnline(GameType::NONE, isDaru ? RuleType::CLASSIC : RuleType::PARCHEESI));
}
