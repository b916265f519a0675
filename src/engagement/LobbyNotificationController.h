#pragma once
// The badges of the lobby that tell of news.

#include "foundation/AbstractController.h"

class LobbyNotificationController : public AbstractController<LobbyNotificationController> {};
