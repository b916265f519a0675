#pragma once
// The season pass.

#include "foundation/AbstractController.h"

class VorlPassController : public AbstractController<VorlPassController> {
 public:
  // Stays the same object, so that what listens to it goes on.
  void Reset() override {
    OnVorlPassReset.Raise();
    Initialize();
  }
  engine::Event<> OnVorlPassReset, OnVorlPassSeasonEnded;
  bool NameInGoldEnabled() const { return false; }  // for this player, in the running season
};
