#pragma once
// What the servers in small answer to a login, as text, with its moments counted from now.

#include <string>
#include <string_view>

std::string Document(std::string_view name);  // "player.json"
