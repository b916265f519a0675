#pragma once
// Who is whose friend, and who has asked for it. Other players answer for themselves; the people of the documents like
// to be asked, and agree at once. All of it names players by their pids.

#include <string>

#include "service/Players.h"

namespace service {

void AskFriend(Players& players, const std::string& from, const std::string& to, const std::string& game = "");
void AcceptFriend(Players& players, const std::string& from, const std::string& to, const std::string& game = "");
void SetFriends(Players& players, const std::string& one, const std::string& other, bool areFriends);

// The code by which he invites others: INES77 for one of the people. Empty when nobody knows him.
std::string ReferralCode(Players& players, const std::string& pid);
// Coins for a friend who has joined by himself. They come as he is told, so that no app misses them until then.
void PayForFriend(Player& player);

// As lists of friends tell of him; empty when nobody knows him.
json::object AboutFriend(Players& players, const std::string& pid);

}  // namespace service
