#pragma once
// What others need of the quest.

#include "service/Players.h"

namespace service {

void KeepQuestTime(const Players& players, Player& player);  // at each login; the first one fixes its moments
void RenewQuest(Player& player, std::int64_t now);           // before anything of it is told

}  // namespace service
