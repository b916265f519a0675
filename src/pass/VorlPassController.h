#pragma once
// The season pass.

#include <vector>

#include "challenges/TaskProgress.h"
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

  // ---- The season. Its configuration has the tiers and the looks, and is kept: the server sends it once.
  void UpdateConfiguration(const VorlPassConfigData& config);
  static const VorlPassData* Data();  // of the player; null without one
  std::vector<VorlPassTierData> GetTiers() const;
  VorlPassThemeData GetTheme() const;
  VorlPassPriceInfo GetPriceInfo() const;  // of the gold pass
  void FetchVorlPassPack() const;          // makes it known to the purchase service
  bool IsFeatureEligible() const;
  bool IsLevelEligible() const;
  bool IsVorlPassRunning() const { return Data() && Data()->state == VorlPassState::Started; }
  bool IsVorlPassInPromo() const { return Data() && Data()->state == VorlPassState::Promotion; }
  bool NameInGoldEnabled() const { return false; }  // for this player, in the running season

  void RefreshVorlPassData() {}  // the server has changed it

  // The running season has it for those who buy the gold pass, which the player can still do.
  bool IsGoldReward(VorlPassReward::RewardType, const std::string&) const { return false; }

  // ---- For the lobby, which shows the points of the last games
  bool ShowGpProgressAnimation = false;
  int oldProgressPoints = -1;  // until now shown

  int totalProgressPoints = 0;  // that all tiers want together; 0 for not known
  void UpdateVorlPassMilestoneProgressData(const VorlPassProgression& progression);

 private:
  engine::Json Season() const;  // for the player's variant
};
