#include "protocol/RoomStateMessages.h"

#include "foundation/Questions.h"
#include "protocol/PacketConstants.h"

using engine::Json;
namespace FID = PacketConstants::FID;

// Servers send 0 for a type that they don't know.
template <class E>
static void ReadKnownType(const Json& value, E& to) {
  if (value.Int() > 0) to = static_cast<E>(value.Int());
}

void RoomJoinAckPacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId},
                     {FID::INSTANCE_ID, InstanceId},
                     {FID::SESSION_KEY, SessionKey},
                     {FID::USER_ID, UserId},
                     {FID::INDEX, CurrentIndex},
                     {FID::BET_AMOUNT, BetAmount},
                     {FID::TIMER, Timer},
                     {FID::GAME_TIMER, TimerLeft},
                     {FID::ROOM_STATE, State},
                     {FID::CREATOR_PID, hostPid},
                     {FID::PRIVATE_KEY, PrivateKey},
                     {FID::DISABLE_SIMULATION, DisableSimulation},
                     {FID::TEAM_PARTNER_TYPE, TeamPartnerType},
                     {FID::IS_REMATCH, IsRematchAvailable},
                     {FID::REMATCH_TIMER, RematchTimer},
                     {FID::REROLL_ENABLE_STATE, IsReRollActive},
                     {FID::AVCONFIG, AvConfig},
                     {FID::IS_VIDEO_AUDIO_ENABLED, IsVideoAudioEnabled},
                     {FID::FIRST_BOT_ROOM, IsFirstBotRoom},
                     {FID::PLAYER_INFO, PlayerInfoMap},
                     {FID::GIFT_PRICE_LIST, GiftPriceList},
                     {FID::SAFE_LOCATIONS, SafeLocations},
                     {FID::PLAYER_SCORES, PlayerScoreInfoMap},
                     {FID::REWARDS_INFO, Rewards}});
  ReadKnownType(data[FID::RULE_TYPE], GameRuleType);
  ReadKnownType(data[FID::GAME_TYPE], GameType);
  ReadKnownType(data[FID::PRIVATE_GAME_TYPE], PrivateGameType);
  if (data[FID::ROOM_INFO].IsObject()) RoomInfo.emplace().Deserialize(data[FID::ROOM_INFO]);
  if (!data[FID::WIN_META].IsNull()) {
    HasPlayerWinInfo = true;
    WinMeta.Deserialize(data[FID::WIN_META]);
  }
  ReadReRollDice(data, 0, NextDiceReRollMeta);
  ReadNextDice(data, PowerupDiceMeta, NextDiceMeta);
  ReadTeams(data[FID::TEAM_INFO], TeamMap);
  CollectionEventModel_.Deserialize(data);
}

void ReconnectAckPacket::Deserialize(const Json& data) {
  RoomJoinAckPacket::Deserialize(data);
  ReadAlways(data, {{FID::RESULT, Success}});
}

void ReinitializeAckPacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId},
                     {FID::INSTANCE_ID, InstanceId},
                     {FID::INDEX, CurrentIndex},
                     {FID::TIMER, Timer},
                     {FID::GAME_TIMER, TimerLeft},
                     {FID::ROOM_STATE, State},
                     {FID::PLAYER_INFO, PlayerInfoMap},
                     {FID::REPLACED_WITH_BOT, ReplaceInfo}});
  ReadReRollDice(data, 0, NextDiceReRollMeta);
  ReadNextDice(data, PowerupDiceMeta, NextDiceMeta);
  CollectionEventModel_.Deserialize(data);
}

void RoomJoinUpdatePacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId},
                     {FID::USER_ID, Pid},
                     {FID::SNID, Snid},
                     {FID::SNUID, Snuid},
                     {FID::FIRST_NAME, Name},
                     {FID::LEVEL, Level},
                     {FID::AVATAR, Avatar},
                     {FID::COUNTRY, Country},
                     {FID::LEAGUES::LEAGUE, League},
                     {FID::SN_AVATAR_ID, SnAvt},
                     {FID::CASH_IN_HAND, Coins},
                     {"photoURL", SnPhotoUrl},
                     {FID::NAME_IN_GOLD, NameInGold},
                     {FID::AVCONFIG, AgoraToken},
                     {FID::QUEST_ASSET_USED, questAssetUsed}});
  if (Ask().isDiceLandOn()) DiceLandProgress.Deserialize(data[FID::DICE_LAND_PROGRESS]);
  if (data.Has(FID::ACHIEVEMENTS_DATA))
    AchievementData =
        ReadAchievement(data[FID::ACHIEVEMENTS_DATA], "2", data[FID::ACHIEVEMENTS_VARIANT], "RoomJoinUpdatePacket");
}
