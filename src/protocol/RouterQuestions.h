#pragma once
// What the router's connection asks of the app, and who hears what its services tell. The app fills in the answers as
// it starts; until then, and in tests, these defaults hold.

#include <functional>
#include <string>

#include "engine/Service.h"

class InRouterPacket;
struct LeaderboardRouterPacket;
struct StatusUpdatePacket;

struct RouterQuestions : engine::System {
  std::function<std::string()> pid = [] { return std::string(); };  // the player's

  // The feature is to connect its service anew.
  std::function<void()> reconnectStatus = [] {}, reconnectLeaderboard = [] {}, joinLeagues = [] {};
  // Its service has answered.
  std::function<void()> onStatusGetAck = [] {}, onLeaderboardGetAck = [] {};
  std::function<void(StatusUpdatePacket&)> onStatusUpdate = [](auto&) {};
  std::function<void(LeaderboardRouterPacket&)> onLeaderboardUpdate = [](auto&) {};
  std::function<void(InRouterPacket&)> onLeagueMessage = [](auto&) {};

  // The router has sent this client away: a running game ends, else the player is told.
  std::function<void()> onKick = [] {};
};

inline RouterQuestions& AskRouter() { return engine::The<RouterQuestions>(); }
