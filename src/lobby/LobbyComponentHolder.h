#pragma once
// What steps find in the lobby.

#include "engine/Component.h"

class LobbyComponent;
class LobbyHudComponent;

class LobbyComponentHolder : public engine::Component {
 public:
  const engine::Ref<LobbyComponent>& GetLobbyComponent() const { return lobbyComponent_; }
  const engine::Ref<LobbyHudComponent>& GetLobbyHudComponent() const { return lobbyHudComponent_; }

 private:
  engine::Ref<LobbyComponent> lobbyComponent_;
  engine::Ref<LobbyHudComponent> lobbyHudComponent_;

  FIELDS(lobbyComponent_, lobbyHudComponent_)
};
