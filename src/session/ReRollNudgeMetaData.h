#pragma once
#include "protocol/Wire.h"

// Whether the player is to be nudged to roll again, and why.
struct ReRollNudgeMetaData {
  bool ShouldShowNudge = false;
  int NudgeId = -1;
  int NewReRollTimer = -1;  // ms

  void Deserialize(const engine::Json& data) {
    *this = {.NewReRollTimer = NewReRollTimer};
    ReadPresent(data, {{"RRNC", ShouldShowNudge}, {"RRNID", NudgeId}, {"RRNT", NewReRollTimer}});
  }
};
