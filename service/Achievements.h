#pragma once
// What others need of the achievements.

#include "service/Players.h"

namespace service {

void KeepAchievements(const Players& players, Player& player);  // at each login
// He has come on with the task of that title, "DICE_HUNTER".
void Achieve(Player& player, std::string_view title, std::int64_t count = 1);
void ReachLeague(Player& player, std::int64_t league);

// How far who sits at a table has come; of a stranger by his level.
void TellAchievements(const Player& player, json::object& look);
void InventAchievements(std::int64_t level, json::object& look);

}  // namespace service
