#pragma once

#include "engine/Routine.h"

// Sends a picture of the screen to friends, with the player's link. The type of content stands in the analytics, the
// other word in what the servers are told.
engine::Routine ShareResult(const char* contentType, const char* reported);
