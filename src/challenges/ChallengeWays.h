#pragma once
// Where the button of a task leads, as the server writes it: "onlineGameStartPopUp.2v2", "WatchAds", or a popup's name.

#include <string>

namespace ChallengeWays {

bool IsOpen(const std::string& cta);  // in the lobby as it is now
void Go(const std::string& cta);      // the board closes when it is in the way

}  // namespace ChallengeWays
