#pragma once
// Brings the messages of clients to their rooms, and the answers of rooms back in the form of the online servers.

#include <memory>
#include <string>
#include <vector>

#include "foundation/Enums.h"
#include "foundation/OrderedMap.h"
#include "protocol/SharedReaders.h"
#include "protocol/WsGameMessage.h"

class InGamePacket;
class LocalGamePlayer;
class LocalGameServer;
class LocalRoom;
struct CellIdentifier;
struct ClosePacket;
struct PlayerKickPacket;
struct PowerupHelpQueryPacket;
struct RoomJoinAckPacket;
struct RoomJoinPacket;
struct RoomJoinUpdatePacket;
struct TurnNews;

// What came of a move.
struct MoveReply {
  const LocalGamePlayer& Player;   // who made it
  int NextIndex = -1;              // the seat that plays next, -1 while he goes on
  PawnHighlightMap PawnHighlight;  // the pawns that he may move now
};

// What came of a roll.
struct RollReply {
  const LocalGamePlayer& Player;
  std::vector<int> Dice, ReRollDice{-1, -1};  // the latter are -1 when none are known
  int PowerupCount = 0, PowerupPrice = 0;
  int NextIndex = -1;
  PawnHighlightMap PawnHighlight;
  bool IsWasteTurn = false;  // no pawn can move
  bool IsInReRollTimeOut = false, ShouldShowPawnHighlight = true;
};

class LocalGameplayMessenger {
 public:
  explicit LocalGameplayMessenger(LocalGameServer& server) : server_(server) {}

  // ---- What comes in, from a session. What nobody knows or expects is dropped.

  void ProcessMessage(const std::string& sessionId, const std::string& text);
  void OnClientMessage(const std::string& sessionId, const WsGameMessage<>& message);
  // Of an online server, for the room that predicts its game
  void OnServerMessage(const std::string& sessionId, const InGamePacket& packet);

  // ---- Players come and go

  void SendRoomJoinAck(LocalRoom& room, const LocalGamePlayer& player);
  void BroadcastRoomJoinUpdate(LocalRoom& room, const LocalGamePlayer& player);
  void BroadcastJoinTableUpdateMessage(LocalRoom& room, const LocalGamePlayer& player);
  void BroadcastUserLeaveMessage(LocalRoom& room, const std::string& pid, int nextIndex);
  void SendCloseConnectionAck(LocalRoom& room, const LocalGamePlayer& player);

  // ---- The game. The room adds what it knows: its id, what the turn moved and captured, scores and places.

  void BroadcastBootCollect(LocalRoom& room);
  void BroadcastDiceRollUpdate_Parcheesi(LocalRoom& room, const RollReply& roll);
  void BroadcastDiceRollUpdateWithPlayerWon_Parcheesi(LocalRoom& room, const RollReply& roll);
  void BroadcastPawnMoveAck(LocalRoom& room, const MoveReply& move);
  void BroadcastPawnMoveWithPlayerWon(LocalRoom& room, const MoveReply& move);
  // Where the pawns come by each value, in cells as servers number them.
  void SendMoveQueryResponse(LocalRoom& room, const LocalGamePlayer& player,
                             const OrderedMap<int, std::vector<CellIdentifier>>& finalPosMap);
  void BroadcastGameEndPacket(LocalRoom& room);

 private:
  void ProcessRoomJoin(const std::string& sessionId, const RoomJoinPacket& join);
  void ProcessInGameAction(const std::string& sessionId, const WsGameMessage<>& action);
  void ProcessPlayerKick(const std::string& sessionId, const PlayerKickPacket& kick);
  void ProcessPowerupHelpQueryPacket(const std::string& sessionId, const PowerupHelpQueryPacket& query);
  void ProcessClosePacket(const std::string& sessionId, const ClosePacket& close);
  std::string DescribeMissingRoom(const std::string& sessionId, const WsGameMessage<>& message) const;

  void ProcessSimulationPacket(const std::string& sessionId, const InGamePacket& packet);
  void ProcessSimulationRoomJoinAck(const std::string& sessionId, const RoomJoinAckPacket& ack);
  void ProcessSimulationRoomJoinUpdate(const std::string& sessionId, const RoomJoinUpdatePacket& update);
  void ProcessSimulationRematchAck(const std::string& sessionId);

  // To all who ever joined and were not dropped since, also without a seat.
  void Broadcast(LocalRoom& room, const std::string& text, const std::string& exceptPid = {});
  void Send(LocalRoom& room, const std::vector<std::string>& pids, const std::string& text);
  // To all; computer players take the news in place of the text.
  void BroadcastTurn(LocalRoom& room, const TurnNews& turn, const std::string& text);

  LocalGameServer& server_;
};
