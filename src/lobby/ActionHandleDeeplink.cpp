#include "lobby/ActionHandleDeeplink.h"

#include "actions/AbstractAction.h"
#include "lobby/LobbyComponent.h"
#include "lobby/LobbyComponentHolder.h"
#include "lobby/LobbyModes.h"

namespace {

using Parameters = std::map<std::string, std::string>;

void JoinGame(LobbyComponent& lobby, const Parameters& parameters) {
  const auto mode = parameters.find("mode");
  if (mode != parameters.end() && mode->second == "online") lobby.Modes->OnlineStartgamepopup(false);
}

// Each feature of the lobby has its row.
constexpr std::pair<std::string_view, void (*)(LobbyComponent& lobby, const Parameters& parameters)> kActions[] = {
    {"gamejoin", JoinGame},
};

}  // namespace

ActionPtr ActionHandleDeeplink::Create(const std::string& action, const Parameters& parameters) {
  return Queued("ActionHandleDeeplink", [=](LobbyComponentHolder& holder) {
    for (const auto& [name, open] : kActions)
      if (name == action) open(*holder.GetLobbyComponent(), parameters);
  });
}
