#pragma once
// The sign that tables can have video. It bobs, so that it is noticed.

#include "engine/Component.h"

class VideoChatLobbyButton : public engine::Component {
 protected:
  void OnStart() override;
};
