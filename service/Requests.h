#pragma once
// What the user API answers: a table of paths. A feature adds its rows to one of these tables, or a table of its own.

#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "service/Players.h"

namespace service {

using Fields = std::map<std::string, std::string>;

struct Request {
  Players& players;
  Player* player;  // whom the field pid names; only rows for anybody may find none
  const Fields& fields;

  std::string Field(const std::string& name) const {
    auto found = fields.find(name);
    return found == fields.end() ? "" : found->second;
  }
};

// A failure that the app is told, by the server's code.
struct Refused : std::runtime_error {
  enum Code { BadParameters = 2, Expired = 5 };
  explicit Refused(Code code, const std::string& why, json::object payload = {})
      : std::runtime_error(why), code(code), payload(std::move(payload)) {}
  Code code;
  json::object payload;  // what the player is told; goes with the status 500
};

// Changes the player's document and gives the payload.
struct Row {
  std::string_view path;  // "*" in the place of the player's id
  json::object (*answer)(Request& request);
  bool isForAnybody = false;  // also without a player
};

std::span<const Row> LoginRows();
std::span<const Row> ProfileRows();
std::span<const Row> FriendRows();
std::span<const Row> GoodsRows();
std::span<const Row> TableRows();
std::span<const Row> ReportRows();
std::span<const Row> FilmRows();
std::span<const Row> OfferRows();
std::span<const Row> SeasonRows();
std::span<const Row> MiniEventRows();
std::span<const Row> QuestRows();
std::span<const Row> HatTrickRows();
std::span<const Row> DiceLandRows();
std::span<const Row> BonusRows();
void DoubleBonus(Request& request);  // for a film, once for each
std::span<const Row> DiceJackpotRows();
std::span<const Row> ScratchCardRows();
std::span<const Row> ChallengeRows();
std::span<const Row> AchievementRows();
std::span<const Row> LuckyKeyRows();
std::span<const Row> ReferralRows();
std::span<const Row> LeagueRows();
std::span<const Row> BoardRows();
const Row* FindRow(std::string_view path);  // in all of them; null for none

// What films for the mini event pay.
void BoostMiniEvent(Request& request);
void PayBonusKeys(Request& request);
// A film moves the task for which it was seen.
void MoveChallenge(Request& request);

// The studio's backend takes JSON, at paths of its own.
const Row* FindBackendRow(std::string_view path);
json::object AnswerBackend(Players& players, const Row& row, const std::string& body);

// Ticket and balances, as many answers bring them.
json::object Receipt(Player& player);

}  // namespace service
