#pragma once
// What the server answers about the season pass.

#include "chests/RewardsGranted.h"
#include "pass/VorlPassRecords.h"

// Of a refresh and of a skipped tier.
struct VorlPassWithReceipt : RewardChestResponse {
  std::optional<VorlPassData> vorlPassData;

  void Deserialize(const engine::Json& data);
};

// Of a claim.
struct VorlPassWithRewardGrant : GenericReceiptGetResponse {
  std::optional<VorlPassData> vorlPassData;
  RewardsGranted rewardsGranted;

  void Deserialize(const engine::Json& data);
};

struct VorlPassDataInfo {
  std::optional<VorlPassData> vorlPassData;
  std::optional<::VorlPassConfigData> VorlPassConfigData;

  void Deserialize(const engine::Json& data);
};
