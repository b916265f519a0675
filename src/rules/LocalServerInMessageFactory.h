#pragma once
#include <memory>
#include <string_view>

#include "protocol/WsGameMessage.h"

namespace LocalServerInMessageFactory {

// What a client says, in the class that it sends; none for what a game in the app does not know.
std::unique_ptr<WsGameMessage<>> Decode(std::string_view text);

}  // namespace LocalServerInMessageFactory
