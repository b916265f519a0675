#pragma once
// The root of the lobby.

#include "startup/SceneComponent.h"

class LobbyComponent : public SceneComponent {
 protected:
  void OnStart() override;
};
