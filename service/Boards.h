#pragma once
// What others need of the boards.

#include "service/Players.h"

namespace service {

// All that the client is told of his boards, in the form in which it is told. Made when he has none yet.
json::object& BoardsOf(Player& player);
void KeepBoards(Player& player, std::int64_t now);  // before they are told: periods end, and others begin
json::object FriendsPoints(Player& player);         // by pid
std::int64_t FriendsBoardPoints(Player& player);    // his own; below 0 while he isn't there

}  // namespace service
