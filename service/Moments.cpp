#include "service/Moments.h"

namespace service {

void TellFeatures(Player& player, const Moment& moment, TableNews& news) {
  static constexpr Counter kCounters[] = {
      CountSeasonPoints, CountQuestTasks,  MoveChallenges,    CountKeys,
      CountLeaguePoints, CountBoardPoints, CountAchievements, OfferInvitation,
  };
  if (moment.count <= 0) return;
  for (Counter count : kCounters) count(player, moment, news);
}

}  // namespace service
