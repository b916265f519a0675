#pragma once
// Answers the local player's own rolls and moves at once, before the game server does. A room inside the app follows
// the online game and plays them with the dice that the server has announced. The server's answer is compared when it
// comes; where it differs it holds, and the whole state is asked for.
//
// Of moves only one is played ahead: the next one waits for the server's answer.

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "engine/Component.h"
#include "foundation/Enums.h"
#include "protocol/TurnMessages.h"

struct PawnMovePacketParams;
struct RoomUpdatePacket;
template <class T>
struct WsGameMessage;

class GameSimulator : public engine::Component {
 public:
  static engine::Ref<GameSimulator> Create();  // survives scene loads

  static bool Knows(RuleType ruleType) {
    return ruleType != RuleType::PARCHISI_RUSH && ruleType != RuleType::PARCHISI_SPANISH;
  }
  void InitSimulator(RuleType ruleType, GameType gameType);
  void StopSimulation() { simulating_ = false; }
  bool IsSimulating() const { return simulating_; }
  // The server has yet to answer a move, or to tell the whole state. No pawn can be moved until then.
  bool IsAnswerDue() const { return simulating_ && (isMoveSent_ || isStateAsked_); }
  std::string PowerupOfPredictedRoll() const;  // "-1" for none

  // The player has said it to the server, or, when the time to roll again is over, only here.
  void ClientSendMessage(const WsGameMessage<void>& message);
  // Shows what has not been seen yet.
  void OnServerMessage(const InGamePacket& packet);

 private:
  // What the room answers, inside ClientSendMessage
  void OnLocalMessage(InGamePacket& packet);
  void Predict(DiceRollAckPacket& roll);
  void Predict(PawnMoveAckPacket& move);
  bool HasTime() const;
  void EndOffer(int index);

  template <class Packet>
  void TakeState(Packet packet, bool canSimulate);
  void TakeRoll(DiceRollAckPacket roll);
  void TakeMove(PawnMoveAckPacket move);
  void TakeLeave(const RoomUpdatePacket& update);
  void Allow() { canSimulateNextUserAction_ = !isStateAsked_; }
  void Clear();
  void AskForState(const char* mismatch);
  engine::Routine TakeMoveAtEndOfFrame(PawnMoveAckPacket move);

  bool simulating_ = false;
  std::deque<DiceRollAckPacket> simulatedDRAPackets_;  // not answered yet; an offer to roll again, then the choice
  std::optional<PawnMoveAckPacket> simulatedPMAPacket_;
  bool canSimulateNextUserAction_ = false;
  bool isMoveSent_ = false, isStateAsked_ = false;
  bool isOffered_ = false;  // to roll again
  std::string powerupId_;   // that was sent with the latest roll
};
