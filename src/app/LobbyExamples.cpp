// The lobby itself: with everything in it, and what a player finds on the first day.

#include "actions/AbstractAction.h"
#include "app/Preview.h"
#include "engine/Input.h"
#include "lobby/LobbyGift.h"

namespace {

LobbyGift& Gift() { return *engine::FindObject<LobbyGift>(); }

const Example kEverything("Lobby", [] {});
const Example kFirstDay("Lobby-new", [] { SeatPlayer("new-player"); });
const Example kQuestion("Lobby-question", [] { Gift().ShowFTUEClickTestPopup(); });
const Example kExit("Exit", [] { engine::Input::Push({.kind = engine::InputEvent::Kind::Back}); });
const Example kGift("Lobby-gift", [] { Gift().ShowChestGrant(); });

}  // namespace
