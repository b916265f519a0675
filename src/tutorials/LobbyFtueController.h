#pragma once
// Shows new players around the lobby.

#include "foundation/AbstractController.h"

class LobbyFtueController : public AbstractController<LobbyFtueController> {};
