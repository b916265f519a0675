#pragma once
// Leads new players through their first games.

#include "foundation/AbstractController.h"

class GameFtueController : public AbstractController<GameFtueController> {};
