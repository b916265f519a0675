#pragma once
// What happens at the table, for the features around it: chat, gifts, friends, rematches.

#include <string>

#include "engine/Event.h"
#include "engine/Service.h"

class GamePlayer;

struct TableEvents : engine::System {
  engine::Event<> onSetUp;                              // the board is new, and nobody sits at it yet
  engine::Event<bool> onGameShown;                      // whether the game begins now, or has been running
  engine::Event<const GamePlayer&> onPlayerSeated;      // after his pawns have come
  engine::Event<> onDiceRollAck;                        // the server has rolled for the local player
  engine::Event<const std::string&, int> onPlayerLeft;  // id and player index; his pawns are still there
};

inline TableEvents& AtTable() { return engine::The<TableEvents>(); }
