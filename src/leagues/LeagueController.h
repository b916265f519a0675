#pragma once
// The league in which the player plays.

#include "foundation/AbstractController.h"

class LeagueController : public AbstractController<LeagueController> {
 public:
  int myLeague = -1;  // below 0 for none
};
