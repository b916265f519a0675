#pragma once
// What the player sees and what the app knows, as texts, to compare two moments.

#include <set>
#include <string>
#include <vector>

// The path and text of each visible label, and of each visible button whether it works.
using View = std::multiset<std::string>;

View LobbyView();
View PopupsView();  // of all open popups
// What is gone, marked "-", and what is new, marked "+". Times are ignored, as they keep changing.
std::vector<std::string> Changes(const View& before, const View& after);

// What the app knows about the player, one thing on each line. A new feature needs a line if its state isn't in the
// player's record.
View KnownByApp();
