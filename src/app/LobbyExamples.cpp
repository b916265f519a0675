// The lobby itself, with everything in it and on the first day.

#include "app/Preview.h"

namespace {

const Example kEverything("Lobby", [] {});
const Example kFirstDay("Lobby-new", [] { SeatPlayer("new-player"); });

}  // namespace
