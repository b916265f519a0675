#pragma once
// What others need of the season pass.

#include "service/Moments.h"

namespace service {

void RenewSeason(Player& player, std::int64_t now);  // before anything of it is told
// At a table, by one of the ways that the season promises.
void EarnSeasonPoints(Player& player, const char* task, std::int64_t times, std::int64_t now, TableNews& news);
namespace SeasonTask {  // their ids
constexpr const char *GameWon = "1", *PawnCaptured = "2", *PawnHome = "3", *DoubledTwice = "4", *PowerupUsed = "5",
                     *GiftGiven = "6";
}
void AddSeasonPoints(Player& player, std::int64_t points);  // beside those of games
void TellSeasonProgress(Player& player, json::object& taskProgress);
bool SellGoldPass(Player& player, std::string_view product, json::object& answer);  // false for any other product
void TellGoldPass(Player& player, json::object& answer);                            // beside the answer to its payment

}  // namespace service
