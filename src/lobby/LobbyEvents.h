#pragma once
// The buttons that need live content with pictures of its own: quest, mini event, season pass and dice land. Each is
// added once these are there.

#include "engine/Component.h"

class LobbyEvents : public engine::Component {
 public:
  void AddLobbyEventBtn() {}
  void AddLobbyMiniEventBtn() {}
  void AddDiceLandButton() {}
  void AddLobbyVorlPassBtn() {}
  void ResetMiniEventAnimation() {}  // its keys may fly again
};
