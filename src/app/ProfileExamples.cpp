// The player and others: profiles, and what is celebrated.

#include "app/Preview.h"
#include "config/ConfigurationController.h"
#include "lobby/CountrySelectPopup.h"
#include "lobby/EditProfilePopup.h"
#include "lobby/PlayerProfile.h"
#include "lobby/PopupSteps.h"
#include "lobby/ProfileSteps.h"
#include "session/GameController.h"
#include "startup/UserController.h"

namespace {

const Example kAll[] = {
    {"PlayerProfilePopup",
     [] {
       Run(OpenPopup<PlayerProfile>("ShowProfile", POPUPS.PLAYER_PROFILE_POPUP, [](PlayerProfile& profile) {
         profile.SetUserPlayerProfile();
         profile.SetShareButton(true);
         profile.SetDiceLandProgression({.currentLevel = 2, .currentMilestone = 4});
       }));
     }},
    {"PlayerProfilePopup-table",
     [] {
       GamePlayer& player = *GameController::Instance().Game()->GetPlayerByIndex(2);
       player.Name = "Wilhelmina-Josephine";
       player.SnAvt = 7;
       player.CountryCode = "PT";
       player.ProfileInfo = {.GamesPlayed = 467, .GamesWon = 211, .Xp = 12'400, .TotalEarning = 2'080'000};
       Run(ActionShowPlayerProfile::Create(player.Index));
     }},
    {"EditProfilePopup",
     [] {
       PopupController::Instance().ShowPopup(POPUPS.EDIT_POPUP);
       const auto editor = PopupController::Instance().GetPopup<EditProfilePopup>(POPUPS.EDIT_POPUP);
       editor->Init();
       editor->After("top", 0, [editor] { editor->ScrollToTop(); });
     }},
    {"CountryPopup",
     [] {
       Run(OpenPopup<CountrySelectPopup>("ShowCountries", POPUPS.COUNTRY_SELECT_POPUP, [](CountrySelectPopup& popup) {
         popup.SelectedCountry =
             ConfigurationController::Instance().GetCountriesConfiguration().GetCountryById(TheUser().country);
         popup.PopulateMenu();
       }));
     }},
};

}  // namespace
