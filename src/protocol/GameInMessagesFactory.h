#pragma once
#include <memory>
#include <string_view>

#include "protocol/InGamePacket.h"

namespace GameInMessagesFactory {

// The packet that a text holds; none for an unknown id and for what is no object. A broken text, or one that its packet
// can't read, throws. Packets ask the running game, so this belongs to the main thread.
std::unique_ptr<InGamePacket> Decode(std::string_view msgData);

}  // namespace GameInMessagesFactory
