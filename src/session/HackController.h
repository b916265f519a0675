#pragma once
// Asks the app's own server what the local player could reach: help for who wonders whether to use a power-up.

#include "foundation/AbstractController.h"
#include "rules/CellIdentifier.h"

class HackController : public AbstractController<HackController> {
 public:
  // By the value of the move, 1 to 6. Empty while that server does not follow the game.
  tsl::ordered_map<int, std::vector<CellIdentifier>> GetPowerupHelpQuery() const;
};
