#pragma once
// Game messages, written and read by tables of keys and fields.

#include "foundation/KeyTables.h"

// A whole message: MessageText("RU", {{FID::PACKET_TYPE, 9}, {FID::ROOM_ID, roomId}})
std::string MessageText(std::string_view id, std::initializer_list<WrittenField> parameters);
