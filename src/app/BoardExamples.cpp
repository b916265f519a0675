// The boards of a country and of friends, as a period runs, before and after it.

#include "actions/ActionController.h"
#include "app/Preview.h"
#include "config/JsonConfigurations.h"
#include "foundation/Constants.h"
#include "leagues/LeaderboardController.h"
#include "leagues/LeaderboardSteps.h"
#include "leagues/LeagueController.h"
#include "protocol/UserApiRequest.h"
#include "service/Documents.h"

using namespace LeaderboardType;

namespace {

LeaderboardController& Boards() { return LeaderboardController::Instance(); }

template <class Change>
void Tell(Change change) {
  auto data = ReadReply<LeaderboardDataResponse>(engine::Json::Parse(service::FilledDocument("extended")));
  change(data);
  Boards().SetLeaderboardData(data);
}

template <const char* const& type>
void Open() {
  LeagueController::Instance().Reset();  // its result would come first
  Run(ActionShowLeaderboards::Create(type));
}

const Example kAll[] = {
    {"LeaguesNewMainPopup", Open<COUNTRY>, 1},
    {"LeaguesNewMainPopup-friends", Open<FRIEND>, 1},
    {"LeaguesNewMainPopup-alone",
     [] {
       Tell([](auto& data) { data.friendLeaderboard->friendLeaderboard_.resize(2); });
       Open<FRIEND>();
     },
     1},
    {"LeaguesNewMainPopup-new",
     [] {
       Tell([](auto& data) { data.countryLeaderboard->DataAvailable = false; });
       Open<COUNTRY>();
     }},
    {"LeaguesNewMainPopup-loading",
     [] {
       Tell([](auto& data) { data.countryLeaderboard->DataLoaded = false; });
       Open<COUNTRY>();
     }},
    {"LeaguesCountryPopup", [] { Run(ActionShowLbResultPopup::Create(COUNTRY)); }, 2},
    {"LeaguesCountryPopup-none",
     [] {
       Tell([](auto& data) {
         data.ResultData.begin().value().rewards.clear();
         data.ResultData.begin().value().pastRank = 64;
       });
       Run(ActionShowLbResultPopup::Create(COUNTRY));
     }},
    {"LeaguesFriendsPopup", [] { Run(ActionShowLbResultPopup::Create(FRIEND)); }},
    {"LeaderboardRankChange", [] { Run(ActionShowLeaderboardRankChange::Create()); }, 1},
    {"Leaderboardinfopopup", [] { Run(ActionShowLeaderboardRulesPopup::Create(COUNTRY)); }},
    {"Leaderboardinfopopup-prizes", [] { Run(ActionShowLeaderboardPrizes::Create()); }},
};

}  // namespace
