#pragma once
// Answers to what players do in their turns.

#include <array>
#include <string>
#include <vector>

#include "protocol/InGamePacket.h"
#include "protocol/PlayerScoreInfo.h"
#include "protocol/SharedReaders.h"
#include "rules/CellIdentifier.h"
#include "session/CollectionEventModel.h"
#include "session/ReRollNudgeMetaData.h"

// "DRA": a player has rolled.
struct DiceRollAckPacket : InGamePacket {
  std::string RoomId, Pid;
  int Index = 0, NextIndex = 0;  // the roller's seat, the one that plays next or -1
  int DiceRoll = 0;
  std::array<int, 2> DoubleDiceRoll{};  // in the Parchís modes
  bool HasPlayerWinInfo = false;
  ::WinMeta WinMeta;
  std::int64_t Timer = 0;    // of the turn, ms
  bool IsWasteTurn = false;  // no pawn can move
  std::vector<PawnProgressInfo> PawnProgressArray;
  std::vector<CaptureMetaInfo> CaptureInfoArray, SelfCaptureInfoArray;
  PawnHighlightMap PawnHighlight;
  ::MoveIndexMap MoveIndexMap;
  int PowerupCount = 0, PowerupPrice = 0;
  std::string PowerupId;  // that was used
  int NextPowerupPrice = 0, NextReRollPrice = 0;
  PowerupDice PowerupDiceMeta;
  DoubleDice NextDiceMeta, NextDiceReRollMeta;
  std::string PowerupHighlightId;
  bool shouldShowPawnHighlight = true;
  int Counter = 0;  // of the roll answers of the room
  PlayerScoreInfoDictionary PlayerScoreInfoMap;
  int ReRollCount = 0, ReRollPrice = 0;
  bool isInReRollTimeOut = false, isFromProcessChaal = false;
  std::int64_t GemsLeft = 0;
  ReRollNudgeMetaData reRollNudgeMetaData;
  CollectionEventModel CollectionEventModel_;

  // Set by the prediction of moves: the server's answer to a predicted roll, the server's answer, a prediction
  bool WasSimulated = false, ServerMsg = false, IsCreatedBySimulation = false;
  bool IsOvertaken = false;  // the player has moved on since, ahead of the server: only counts and prices are news

  void Deserialize(const engine::Json& data) override;

  FIELDS(RoomId, Pid, Index, NextIndex, DiceRoll, HasPlayerWinInfo, WinMeta, Timer, IsWasteTurn, PawnProgressArray,
         CaptureInfoArray, SelfCaptureInfoArray, PowerupCount, PowerupPrice, PowerupId, NextPowerupPrice,
         NextReRollPrice, PowerupHighlightId, shouldShowPawnHighlight, Counter, ReRollCount, ReRollPrice,
         isInReRollTimeOut, isFromProcessChaal, GemsLeft)
};

// "PPA": a player has moved a pawn.
struct PawnMoveAckPacket : InGamePacket {
  std::string InstanceId, RoomId, Pid;
  int Index = 0, NextIndex = 0;  // the mover's seat, the one that plays next or -1
  bool HasPlayerWinInfo = false;
  std::int64_t Timer = 0;  // of the turn, ms
  ::WinMeta WinMeta;
  std::vector<PawnProgressInfo> PawnProgressArray;
  std::vector<CaptureMetaInfo> CaptureInfoArray;
  PawnHighlightMap PawnHighlight;
  ::MoveIndexMap MoveIndexMap;
  PowerupDice PowerupDiceMeta;
  DoubleDice NextDiceMeta;
  std::string PowerupHighlightId;
  PlayerScoreInfoDictionary PlayerScoreInfoMap;
  int Counter = 0;  // of the move answers of the room
  CollectionEventModel CollectionEventModel_;

  bool WasSimulated = false, IsCreatedBySimulation = false;  // as for the roll

  void Deserialize(const engine::Json& data) override;

  FIELDS(InstanceId, RoomId, Pid, Index, NextIndex, HasPlayerWinInfo, Timer, WinMeta, PawnProgressArray,
         CaptureInfoArray, PowerupHighlightId, Counter)
};

// "MQR": the cells that a player's pawns reach.
struct MoveQueryResponsePacket : InGamePacket {
  std::string RoomId;
  int Index = 0;
  OrderedMap<int, std::vector<CellIdentifier>> MovePosMap;  // by move value

  void Deserialize(const engine::Json& data) override;

  FIELDS(RoomId, Index)
};

// "AP": a player's automatic play was switched.
struct AutoplayPacket : InGamePacket {
  std::string InstanceId, RoomId, Pid;
  int Index = 0;
  bool Autoplay = false;

  void Deserialize(const engine::Json& data) override;

  FIELDS(InstanceId, RoomId, Pid, Index, Autoplay)
};

// "RWB" and "RTWB": may a computer player take the place of the partner who leaves?
struct ReplaceWithBotMessage : InGamePacket {
  std::int64_t timer = 0;
  std::string pid;  // who is asked

  void Deserialize(const engine::Json& data) override;

  FIELDS(timer, pid)
};
