#include "leagues/LeagueSteps.h"

#include "config/ExperimentController.h"
#include "foundation/Questions.h"
#include "leagues/LeagueController.h"
#include "leagues/LeagueInfoPopup.h"
#include "leagues/LeagueResultPopup.h"
#include "popups/PopupSteps.h"

namespace {


template <class F>
ActionPtr ForMembers(const char* name, F show) {
  return AtOnce(name, [show] {
    if (Ask().variant(ExperimentNames::PARCHISI_LEAGUES) > 1) show();
  });
}

PopupController& Popups() { return PopupController::Instance(); }

}  // namespace

ActionPtr ActionShowLeaguesPopup::Create() {
  return ForMembers("ActionShowLeaguesPopup", [] { Popups().ShowPopup(POPUPS.LEAGUES_POPUP); });
}

ActionPtr ActionShowLeagueRulesPopup::Create() {
  return ForMembers("ActionShowLeagueRulesPopup", [] { Popups().ShowPopup(POPUPS.LEAGUES_RULES_POPUP); });
}

ActionPtr ActionShowLeagueLockedPopup::Create() {
  return ForMembers("ActionShowLeagueLockedPopup", [] {
    const LeagueController& leagues = LeagueController::Instance();
    Popups().ShowPopup<LeagueRankingLockedPopupComponent>(POPUPS.LEAGUES_RANKING_LOCKED_POPUP, [&](auto& popup) {
      popup.SetLevelLockInfo(leagues.LeagueEnableLevel(), leagues.GetLeagueRewardForLeagueAndRank(kTopLeague, 1));
    });
  });
}

ActionPtr ActionShowLeagueResultPopup::Create(const LeagueResults& leagueResults) {
  return ForMembers("ActionShowLeagueResultPopup", [leagueResults] {
    Popups().ShowPopup<LeagueResultPopup>(POPUPS.LEAGUES_RESULT_POPUP,
                                          [&](auto& popup) { popup.SetResults(leagueResults); });
  });
}

ActionPtr ActionShowLeagueUnlockedPopup::Create(int league) {
  return ForMembers("ActionShowLeagueUnlockedPopup", [league] {
    Popups().ShowPopup<LeagueUnlockedPopup>(POPUPS.LEAGUES_UNLOCKED_POPUP,
                                            [=](auto& popup) { popup.SetLeagueInfo(league); });
  });
}
