#pragma once
// A computer player. It has a seat like everybody else and hears what a client would hear; its pawns and moves are
// those that the room keeps under its pid.

#include <string>

#include "protocol/PawnMovementInfo.h"

class InGamePacket;
class LocalAIManager;
class LocalRoom;
template <class T>
struct WsGameMessage;

class LocalBot {
 public:
  LocalBot(LocalAIManager& manager, LocalRoom& room, int number);

  const std::string& Pid() const { return pid_; }
  int Index() const { return index_; }  // its seat, -1 until the room has told it

  bool TryJoinRoom();
  void ProcessMessage(const InGamePacket& packet);
  void SendMessage(const WsGameMessage<void>& message);  // to the room
  void RemoveSelfFromRoom();

 private:
  // Seconds that the others see the last turn, and one more
  double GetDiceRollDelay(const std::vector<PawnProgressInfo>& moved = {},
                          const std::vector<CaptureMetaInfo>& captured = {},
                          const std::vector<CaptureMetaInfo>& selfCaptured = {}) const;
  void DoDiceRollAfterDelay(double seconds);
  void MovePawnAfterDelay(double seconds);
  void DoDiceRoll();
  void MovePawn();

  LocalAIManager& manager_;
  LocalRoom& room_;
  std::string pid_, name_;
  int index_ = -1;
};
