#pragma once
// Everything that one request grants at once: money, chests, items, fragments, hours of voice chat.

#include <optional>
#include <vector>

#include "chests/VoiceChatBalance.h"
#include "player/Receipts.h"

struct RewardsGranted {
  int coins = 0, cash = 0, xp = 0;
  std::vector<RewardChestResponse> ChestRewards;
  std::vector<AssetPurchaseResponse> dice, board, frames, emoji;
  std::optional<VoiceChatBalance> voiceChatBalance;
  bool nameInGold = false;
  std::optional<FragmentProgress> fragmentsGranted;

  void Deserialize(const engine::Json& data);
  std::vector<ChestReward> getChestRewardList() const;
};
