#include "protocol/WinMeta.h"

#include "protocol/PacketConstants.h"
#include "protocol/Wire.h"

namespace FID = PacketConstants::FID;

void PlayerEndMeta::Deserialize(const engine::Json& data) {
  ReadAlways(data, {{"p", UserId},
                    {"n", Name},
                    {"s", Snuid},
                    {"a", Avatar},
                    {"snid", Snid},
                    {"sa", SnAvatarId},
                    {"r", Rank},
                    {"rw", Reward},
                    {"gs", GameScore},
                    {"frameId", FrameId}});
}

void WinMeta::Deserialize(const engine::Json& data) {
  ReadAlways(data, {{FID::USER_ID, UserId},
                    {FID::INDEX, Index},
                    {FID::USER_RANK, Rank},
                    {FID::REWARDS, Rewards},
                    {FID::PIGGY_USER_CONTRIBUTION, PiggyUserContribution},
                    {FID::PIGGY_GAME_CONTRIBUTION, PiggyGameContribution},
                    {FID::CHEST_WINNER_ID, ChestWinnerId},
                    {FID::CHEST_SLOT_INDEX, ChestSlotIndex},
                    {FID::CHEST_TOTAL_COUNT, ChestCount},
                    {FID::CHEST_TYPE, ChestType}});
  if (data[FID::CHEST_OBJECT].IsObject()) ChestObj.Deserialize(data[FID::CHEST_OBJECT]);
  if (!data[FID::REWARDS_META].IsObject()) return;
  for (const auto& [seat, player] : data[FID::REWARDS_META].Members()) {
    PlayerEndMeta& one = RewardsMeta.emplace_back();
    one.Index = KeyNumber(seat);
    one.Deserialize(player);
  }
}
