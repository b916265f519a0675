#pragma once
// Steps of the lobby; without it they do nothing. They run as soon as they are submitted.

#include <cstdint>

#include "actions/IAction.h"

namespace engine {
class Entity;
}

// The player's document has come: all that the lobby shows is asked anew.
namespace ActionOnPlayerLoaded {
ActionPtr Create();
}

// What the lobby does for new players, once more.
namespace ActionLobbyLoadActions {
ActionPtr Create();
}

// A popup that comes by itself waits until nothing else is open; see LobbyPopups.
enum class LobbyTurn {
  Question,  // has to be asked
  Reward,    // is his already
  Offer,     // comes behind all rewards
};
namespace ActionShowInTurn {
ActionPtr Create(LobbyTurn turn, const ActionPtr& popup);
}
// The same, before all others that wait.
namespace ActionShowNext {
ActionPtr Create(const ActionPtr& popup);
}

// ---- The bar above. Counters roll for `duration` seconds; a negative one chooses the time.
namespace ActionUpdateLobbyHud {
ActionPtr Create(float duration);  // to what the player has
}
namespace ActionUpdateLobbyHudCashCoin {
ActionPtr Create(std::int64_t coins, std::int64_t cash, float duration);  // a negative amount leaves that counter
}
// A popup takes the coins and cash along, to a place of its own, and gives them back as it goes.
namespace ActionLendEconomyLayer {
ActionPtr Create(const engine::Ref<engine::Entity>& anchor, bool isLent);
}

// ---- The tabs below, for popups that they open
namespace ActionLobbyFooterHomeClick {
ActionPtr Create();
}
namespace ActionLobbyFooterPopupClosed {
ActionPtr Create();  // the badges may have changed, too
}

// ---- Badges
enum class LobbySmallButtonType;
namespace ActionUpdateNotifiactionBadge {
ActionPtr Create(LobbySmallButtonType type);
}

// The chest with three locks, for whoever has been sent a key.
namespace ActionStartLuckyKeys {
ActionPtr Create();
}

// ---- The button of a campaign, as it is told now
namespace ActionShowClevertapButton {
ActionPtr Create();  // in its turn
}

// ---- Waiting
namespace ActionHideLobbySpinner {
ActionPtr Create();
}
namespace ActionResetFBButton {
ActionPtr Create();  // of the social network, after a login that failed
}
