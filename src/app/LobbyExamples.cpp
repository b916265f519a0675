#include "app/Preview.h"

namespace {

const Example kLobby("Lobby", [] {});  // with everything on
const Example kFirstLobby("FirstLobby", [] { SeatPlayer("new-player"); });

}  // namespace
