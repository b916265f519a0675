#pragma once
#include "engine/Json.h"

// Base of all that game servers tell.
//
// FIELDS of a packet names what is also taken from members called like the field itself, as the server in the app sends
// them; that happens first, so Deserialize adds to it. Maps are never taken by name.
class InGamePacket {
 public:
  virtual ~InGamePacket() = default;
  virtual void Deserialize(const engine::Json& data) = 0;
};
