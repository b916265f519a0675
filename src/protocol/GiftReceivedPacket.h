#pragma once
// A gift, by the seats of who gives and who gets it. The servers of today name the players instead: see
// RoomPlayerGiftPacket.

#include <string>

#include "engine/Fields.h"
#include "protocol/InGamePacket.h"

struct GiftReceivedPacket : InGamePacket {
  std::string UI, RD, NI;

  const std::string& SenderIdx() const { return UI; }
  const std::string& GiftId() const { return RD; }
  const std::string& ReceiverIdx() const { return NI; }

  void Deserialize(const engine::Json&) override {}  // its fields are taken by their names

  FIELDS(UI, RD, NI)
};
