#include "protocol/TurnMessages.h"

#include "foundation/QJLogger.h"
#include "protocol/PacketConstants.h"

using engine::Json;
namespace FID = PacketConstants::FID;

void DiceRollAckPacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId},
                     {FID::USER_ID, Pid},
                     {FID::INDEX, Index},
                     {FID::NEXT_INDEX, NextIndex},
                     {FID::SHOULD_SHOW_HIGHLIGHT, shouldShowPawnHighlight},
                     {FID::REROLL_NEXT_PRICE, NextReRollPrice},
                     {"IsInReRollTimeOut", isInReRollTimeOut},
                     {FID::WASTE_TURN, IsWasteTurn},
                     {FID::POWERUP_HIGHLIGHT_ID, PowerupHighlightId},
                     {FID::POWERUP_COUNT, PowerupCount},
                     {FID::POWERUP_PRICE, PowerupPrice},
                     {FID::DICE_COUNTER, Counter},
                     {FID::POWERUP_ID, PowerupId},
                     {FID::NEXT_POWERUP_PRICE, NextPowerupPrice},
                     {FID::REROLL_COUNT, ReRollCount},
                     {FID::REROLL_PRICE, ReRollPrice},
                     {FID::PLAYER_SCORES, PlayerScoreInfoMap},
                     {FID::TIMER, Timer},
                     {FID::FROM_PROCESS_CHAAL, isFromProcessChaal},
                     {FID::GEMS_LEFT, GemsLeft},
                     {"RRN", reRollNudgeMetaData}});
  if (!ReadDice(data, DiceRoll, DoubleDiceRoll))
    QJLogger::LogException("DiceRollAckPacket::Deserialize Parcheesi dice roll parsing errr");
  ReadReRollDice(data, 2, NextDiceReRollMeta);
  ReadMovements(data[FID::PAWN_MOVEMENT], PawnProgressArray, CaptureInfoArray);
  if (IsParchisiMode()) ReadAlways(data[FID::PAWN_MOVEMENT], {{FID::SELF_CAPTURE_META, SelfCaptureInfoArray}});
  ReadHighlights(data[FID::PAWN_HIGHLIGHT], PawnHighlight, IsParchisiMode() ? &MoveIndexMap : nullptr);
  ReadWinner(data, HasPlayerWinInfo, WinMeta);
  ReadNextDice(data, PowerupDiceMeta, NextDiceMeta);
  CollectionEventModel_.Deserialize(data);
}

void PawnMoveAckPacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId},
                     {FID::INSTANCE_ID, InstanceId},
                     {FID::USER_ID, Pid},
                     {FID::INDEX, Index},
                     {FID::NEXT_INDEX, NextIndex},
                     {FID::POWERUP_HIGHLIGHT_ID, PowerupHighlightId},
                     {FID::PAWN_COUNTER, Counter},
                     {FID::PLAYER_SCORES, PlayerScoreInfoMap},
                     {FID::TIMER, Timer}});
  ReadMovements(data, PawnProgressArray, CaptureInfoArray);
  ReadHighlights(data[FID::PAWN_HIGHLIGHT], PawnHighlight, &MoveIndexMap);
  ReadWinner(data, HasPlayerWinInfo, WinMeta);
  ReadNextDice(data, PowerupDiceMeta, NextDiceMeta);
  CollectionEventModel_.Deserialize(data);
}

void MoveQueryResponsePacket::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::ROOM_ID, RoomId}, {FID::INDEX, Index}, {FID::MOVE_POS, MovePosMap}});
}

void AutoplayPacket::Deserialize(const Json& data) {
  ReadAlways(data, {{FID::INSTANCE_ID, InstanceId},
                    {FID::ROOM_ID, RoomId},
                    {FID::USER_ID, Pid},
                    {FID::INDEX, Index},
                    {FID::AUTOPLAY, Autoplay}});
}

void ReplaceWithBotMessage::Deserialize(const Json& data) {
  ReadPresent(data, {{FID::REPLACE_BOT_TIMER, timer}, {FID::USER_ID, pid}});
}
