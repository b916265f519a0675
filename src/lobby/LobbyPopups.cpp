#include "lobby/LobbyPopups.h"

COMPONENT(LobbyPopups)
