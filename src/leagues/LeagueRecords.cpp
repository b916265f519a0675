#include "leagues/LeagueRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void LeagueDef::Deserialize(const Json& data) {
  Rewards = TopRewards = {};
  ReadAlways(data, {{"NM", Name},
                    {"IC", Icon},
                    {"PI", PromotionIndex},
                    {"DI", DemotionIndex},
                    {"LRW", Rewards},
                    {"TRW", TopRewards}});
}

void LeagueDef::DeserializeUser(const Json& data) {
  ReadFitting(data, {{"name", Name},
                     {"icon", Icon},
                     {"promotionIndex", PromotionIndex},
                     {"demotionIndex", DemotionIndex},
                     {"rewards", Rewards},
                     {"topRewards", TopRewards}});
}

void LeagueConfig::Deserialize(const Json& data) {
  Defs = {};
  ReadAlways(data, {{"ST", StartTime},
                    {"PE", Period},
                    {"LC", LeagueCount},
                    {"PD", PlayersPerDiv},
                    {"PI", PromotionIndex},
                    {"DI", DemotionIndex},
                    {"LU", LastUpdated},
                    {"DF", Defs}});
}

static void NameBot(LeaguePlayerInfo& player) {
  if (player.Name.empty() && player.Pid.find("BOT") != player.Pid.npos) player.Name = "Mr. Bot";
}

void LeaguePlayerInfo::Deserialize(const Json& data) {
  ReadPresent(data, {{"PID", Pid}});
  ReadAlways(
      data,
      {{"AV", Avatar}, {"NM", Name}, {"SU", Snuid}, {"SI", Snid}, {"ILU", LastUpdated}, {"LN", Lname}, {"FL", Flag}});
  if (const Json points = data["PP"]; !points.IsNull()) ReadAlways(points, {{"PO", Points}, {"RK", Rank}});
  ReadPresent(data, {{"RN", Rank}});
  NameBot(*this);
}

void LeaguePlayerInfo::DeserializeLeaderboard(const Json& data, std::int64_t rank, bool isCoinEvent) {
  ReadFitting(data, {{"pid", Pid},
                     {"avatar", Avatar},
                     {"name", Name},
                     {"snuid", Snuid},
                     {"snid", Snid},
                     {"points", Points},
                     {"frame", frame},
                     {"country", Flag}});
  Rank = rank;
  IsCoinEvent = isCoinEvent;
  NameBot(*this);
}

void LeagueHistoryStats::Deserialize(const Json& data) {
  ReadFitting(data, {{"bestLeague", bestLeague_}, {"promoteCount", promoteCount_}});
  std::int64_t total = 0;
  for (const auto& [league, count] : promoteCount_) total += count;
  totalPromoteCount_ = static_cast<int>(std::min<std::int64_t>(total, std::numeric_limits<int>::max()));
}

void LeagueResultResponse::Deserialize(const Json& data) { ReadFitting(data, {{"leagueHistoryStats", historyStats_}}); }
