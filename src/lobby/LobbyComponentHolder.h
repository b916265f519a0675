#pragma once
// What steps find in the lobby.

#include "engine/Component.h"

class LobbyComponent;

class LobbyComponentHolder : public engine::Component {
 public:
  const engine::Ref<LobbyComponent>& GetLobbyComponent() const { return lobbyComponent_; }

 private:
  engine::Ref<LobbyComponent> lobbyComponent_;

  FIELDS(lobbyComponent_)
};
