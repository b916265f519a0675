#pragma once
// What the router's connection asks of the app, and who hears what its services tell. The app fills in the answers as
// it starts; until then, and in tests, these defaults hold.

#include <functional>
#include <string>

#include "engine/Service.h"
#include "foundation/Question.h"

class InRouterPacket;
struct LeaderboardRouterPacket;
struct StatusUpdatePacket;

struct RouterQuestions : QuestionSheet {
  Question<std::string()> pid{"pid"};  // the player's

  // The feature is to connect its service anew.
  Question<void()> reconnectStatus{"reconnectStatus"}, reconnectLeaderboard{"reconnectLeaderboard"},
      joinLeagues{"joinLeagues"};
  // Its service has answered.
  Question<void()> onStatusGetAck{"onStatusGetAck"}, onLeaderboardGetAck{"onLeaderboardGetAck"};
  Question<void(StatusUpdatePacket&)> onStatusUpdate{"onStatusUpdate"};
  Question<void(LeaderboardRouterPacket&)> onLeaderboardUpdate{"onLeaderboardUpdate"};
  Question<void(InRouterPacket&)> onLeagueMessage{"onLeagueMessage"};

  // The router has sent this client away: a running game ends, else the player is told.
  Question<void()> onKick{"onKick"};
};

inline RouterQuestions& AskRouter() { return engine::The<RouterQuestions>(); }
