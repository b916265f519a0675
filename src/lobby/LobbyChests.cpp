#include "lobby/LobbyChests.h"

COMPONENT(LobbyChests)
