#include "leagues/LeagueRecords.h"

#include "protocol/Wire.h"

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

void LeaguePlayerInfo::Deserialize(const Json& data) {
  ReadPresent(data, {{"PID", Pid}});
  ReadAlways(
      data,
      {{"AV", Avatar}, {"NM", Name}, {"SU", Snuid}, {"SI", Snid}, {"ILU", LastUpdated}, {"LN", Lname}, {"FL", Flag}});
  if (const Json points = data["PP"]; !points.IsNull()) ReadAlways(points, {{"PO", Points}, {"RK", Rank}});
  ReadPresent(data, {{"RN", Rank}});
  if (Name.empty() && Pid.find("BOT") != Pid.npos) Name = "Mr. Bot";
}
