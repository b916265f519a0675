#pragma once
// The season pass.

#include "foundation/AbstractController.h"
#include "pass/VorlPassRecords.h"

class VorlPassController : public AbstractController<VorlPassController> {
 public:
  // Stays the same object, so that what listens to it goes on.
  void Reset() override {
    OnVorlPassReset.Raise();
    Initialize();
  }
  engine::Event<> OnVorlPassReset, OnVorlPassSeasonEnded;
  bool NameInGoldEnabled() const { return false; }  // for this player, in the running season

  void RefreshVorlPassData() {}  // the server has changed it

  // The running season has it for those who buy the gold pass, which the player can still do.
  bool IsGoldReward(VorlPassReward::RewardType, const std::string&) const { return false; }
};
