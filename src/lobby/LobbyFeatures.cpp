#include "lobby/LobbyFeatures.h"

COMPONENT(LobbyFeatures)
