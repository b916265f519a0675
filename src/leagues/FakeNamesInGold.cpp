#include "leagues/FakeNamesInGold.h"

#include "leagues/LeagueController.h"

const LeagueNameInGoldData* LeagueFakeNameInGold::MyLeague() const {
  const auto found =
      std::ranges::find(leagues_, LeagueController::Instance().MyLeague(), &LeagueNameInGoldData::league);
  return found == leagues_.end() ? nullptr : &*found;
}
