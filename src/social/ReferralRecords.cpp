#include "social/ReferralRecords.h"

#include "foundation/KeyTables.h"

using engine::Json;

InventoryCardType UserReferralData::GetRewardType(int level) const {
  const auto found = rewardType.find(level < 0 ? currentRewardLevel : level);
  return found == rewardType.end() ? InventoryCardType::NONE : found->second;
}

static std::string Of(int level, const OrderedMap<int, std::string>& rewards) {
  const auto found = rewards.find(level);
  return found == rewards.end() ? "" : found->second;
}
std::string UserReferralData::GetRewardPackId() const { return Of(currentRewardLevel, reward_pack_id); }
std::string UserReferralData::GetRewardAssetId() const { return Of(currentRewardLevel, reward_asset_id); }

void UserReferralData::Deserialize(const Json& data) {
  OrderedMap<int, std::string> kinds;
  ReadFitting(data, {{"successful_referrals", successful_referrals},
                     {"cash_claimed", cash_claimed},
                     {"dice_claimed", dice_claimed},
                     {"frame_claimed", frame_claimed},
                     {"cash_to_claim", cash_to_claim},
                     {"reward_dice_pack_id", reward_pack_id},
                     {"reward_dice_asset_id", reward_asset_id},
                     {"rewardType", kinds},
                     {"rewardLevels", rewardLevels},
                     {"currentRewardLevel", currentRewardLevel}});
  for (const auto& [level, kind] : kinds) {
    const std::optional<int> type = WordIndex(kind, {"none", "dice", "frame", "emojiPack", "emoji", "board"});
    rewardType[level] = static_cast<InventoryCardType>(type.value_or(0));
  }
}

void LobbyInviteBtnRedDotConfig::Deserialize(const Json& data) { ReadFitting(data, {{"visibleAfter", visibleAfter}}); }

void LobbyInviteBtnTooltipConfig::Deserialize(const Json& data) {
  ReadExpected("LobbyInviteBtnTooltipConfig", data, {{"visibilityDuration", visibilityDuration}});
}

void GameEndInviteBtnConfig::Deserialize(const Json& data) {
  ReadExpected(
      "GameEndInviteBtnConfig", data,
      {{"visibleAfter", visibleAfter}, {"minimumNumberOfGames", minimumNumberOfGames}, {"timeSpan", timeSpan}});
}

void EarnChipsResponse::Deserialize(const Json& data) {
  ReadFitting(data, {{"chips", chips}, {"gems", gems}, {"type", type}, {"referral_data", referral_data}});
}

void LuckyKeyClaimResponse::Deserialize(const Json& data) {
  const Json sender = data["sender_info"];
  if (!sender.IsObject()) return;
  sender_friend.emplace(sender["pid"].Text(), sender["snuid"].Text(), sender["name"].Text(), sender["coins"].Int64(),
                        FriendTypeEnum::InGameFriend, sender.Has("avatar_id") ? sender["avatar_id"].Int() : -1);
}
