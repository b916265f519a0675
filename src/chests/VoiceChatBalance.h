#pragma once
// Hours of voice chat that a player was given.

#include "engine/Json.h"

struct VoiceChatBalance {
  engine::Json voiceChatBalanceInfo;
  int durationInHours = 0;

  void Deserialize(const engine::Json& data) {
    voiceChatBalanceInfo = data["voiceChatBalanceInfo"];
    durationInHours = data["durationInHours"].Int();
  }

  FIELDS(voiceChatBalanceInfo, durationInHours)
};
