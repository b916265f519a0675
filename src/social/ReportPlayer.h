#pragma once
// Tells the game server who has behaved badly, and thanks the player for it. He stays audible until he is silenced.

#include <string>

void ReportPlayer(const std::string& pid);
