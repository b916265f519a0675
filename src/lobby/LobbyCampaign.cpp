#include "lobby/LobbyCampaign.h"

COMPONENT(LobbyCampaign)
