#pragma once
// What others need of the season pass.

#include "service/Players.h"

namespace service {

void RenewSeason(Player& player, std::int64_t now);         // before anything of it is told
void AddSeasonPoints(Player& player, std::int64_t points);  // beside those of games
void TellSeasonProgress(Player& player, json::object& taskProgress);
bool SellGoldPass(Player& player, std::string_view product, json::object& answer);  // false for any other product
void TellGoldPass(Player& player, json::object& answer);                            // beside the answer to its payment

}  // namespace service
