#pragma once
// Links into the app, to a screen of the lobby: pawnmere://open?action=inventory&type=5

#include <string>

namespace DeepLinkController {

void OnDeeplinkActivated(const std::string& url);  // waits for the lobby and the player

}
