#pragma once
// What the server tells of leagues: their rules, the players of one division, and how a league has ended.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/Json.h"
#include "foundation/OrderedMap.h"

struct LeagueDef {
  std::string Name, Icon;
  int PromotionIndex = 0, DemotionIndex = 0;      // the last rank that rises, the first that falls
  std::vector<std::int64_t> Rewards, TopRewards;  // the second by rank, from the first on

  void Deserialize(const engine::Json& data);
  void DeserializeUser(const engine::Json& data);  // of the user's document

  FIELDS(Name, Icon, PromotionIndex, DemotionIndex, Rewards, TopRewards)
};

struct LeagueConfig {
  std::int64_t StartTime = 0, Period = 0;
  int LeagueCount = 0, PlayersPerDiv = 0;
  int PromotionIndex = 0, DemotionIndex = 0;  // of the top league, of the first one
  std::int64_t LastUpdated = 0;
  std::vector<LeagueDef> Defs;  // league n stands at n - 1

  void Deserialize(const engine::Json& data);

  FIELDS(StartTime, Period, LeagueCount, PlayersPerDiv, PromotionIndex, DemotionIndex, LastUpdated, Defs)
};

// A row of a division or of a leaderboard.
struct LeaguePlayerInfo {
  std::string Pid, Name;
  std::string Lname;  // shown in place of the name when there is one
  std::string Avatar, Snuid, Flag = "GLO";
  std::string frame;  // of a leaderboard's row
  int Snid = 0;
  std::int64_t LastUpdated = 0, Points = 0, Rank = 1;
  bool IsCoinEvent = true;  // the points are coins

  // A division's row; its player is known from its key, too.
  void Deserialize(const engine::Json& data);
  // A leaderboard's row, at that rank.
  void DeserializeLeaderboard(const engine::Json& data, std::int64_t rank, bool isCoinEvent);

  FIELDS(Pid, Name, Lname, Avatar, Snuid, Flag, Snid, LastUpdated, Points, Rank, IsCoinEvent)
};

struct LeaguePlayerResult {
  std::string pid;
  int change = 0, rank = 0;
  std::int64_t points = 0;

  FIELDS(pid, change, rank, points)
};

// Where a rank leads.
enum class LeagueZoneType { PromotedZone, SafeZone, DemotedZone, None };

// The end of a league, under the names of the fields.
struct LeagueResults {
  int change = 0;          // above 0 the player has risen, below he has fallen
  std::int64_t chips = 0;  // the reward
  int rank = 0, newLeague = 0;
  std::string leagueId;
  std::int64_t points = 0;
  std::vector<LeaguePlayerResult> players;

  FIELDS(change, chips, rank, newLeague, leagueId, points, players)
};

// The league that a player stands in, under the names of the fields.
struct UserGetLeagueObject {
  std::string id;
  int league = 0;
  std::int64_t expiry = 0;              // s until the season ends
  std::optional<LeagueResults> result;  // of an earlier one, whose reward waits

  FIELDS(id, league, expiry, result)
};

struct LeagueHistoryStats {
  int bestLeague_ = 0;
  OrderedMap<int, int> promoteCount_;  // how often he rose into each league
  int totalPromoteCount_ = 0;

  void Deserialize(const engine::Json& data);
};

// The reward of a finished league.
struct LeagueResultResponse {
  std::string rcpt;
  std::int64_t chips = 0, cash = 0;
  LeagueHistoryStats historyStats_;

  void Deserialize(const engine::Json& data);

  FIELDS(rcpt, chips, cash)
};
