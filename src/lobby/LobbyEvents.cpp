#include "lobby/LobbyEvents.h"

COMPONENT(LobbyEvents)
