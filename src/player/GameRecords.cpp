#include "player/GameRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

void BetConfiguration::Deserialize(const Json& rows) {
  if (!rows.IsList()) return;
  for (const Json& row : rows.Items()) {
    if (!row.IsList()) continue;
    BetAmount.push_back(row[0].Int64());
    RewardMultiplier.push_back(row[1].Float());
    BoardId.push_back(row.Size() > 5 ? row[5].Text() : "default");
    BoardName.push_back(row.Size() > 6 ? row[6].Text() : "Default");
  }
}

StringBetConfigDictionary ParseBets(const Json& daruBets) {
  StringBetConfigDictionary all;
  OrderedMap<std::string, OrderedMap<std::string, Json>> rules;
  ReadFitting(daruBets.At({"newBets"}), rules);
  for (const auto& [rule, modes] : rules) {
    for (const auto& [mode, rows] : modes) {
      BetConfiguration& bets = all[fmt::format("{}_{}", KeyNumber(rule), KeyNumber(mode))] = {};
      bets.Deserialize(rows);
    }
  }
  return all;
}

void GameServerMappingInfo::Deserialize(const Json& data) {
  ReadFitting(data, {{"rule", rule}, {"mode", mode}, {"betAmount", betAmount}, {"host", host}, {"sslHost", sslHost}});
}

void GamesPlayedTimestampQueue::Deserialize(const Json& data) { ReadFitting(data, {{"queue", queue}}); }
