#pragma once
// A computer player. It has a seat like everybody else and hears what a client would hear; its pawns and moves are
// those that the room keeps under its pid.

#include <string>

class InGamePacket;
class LocalAIManager;
class LocalRoom;
template <class T>
struct WsGameMessage;

// Of a roll or a move: whose turn it is, and how long the others are shown what happened.
struct TurnNews {
  int Index = -1;            // who played
  int NextIndex = -1;        // -1 while he goes on
  bool IsRoll = false;       // and no move
  bool IsWasteTurn = false;  // a roll that he can't use
  int Milliseconds = 0;
};

class LocalBot {
 public:
  LocalBot(LocalAIManager& manager, LocalRoom& room, int number);

  static std::string PidOf(int number);
  const std::string& Pid() const { return pid_; }
  int Index() const { return index_; }  // its seat, -1 until the room has told it

  bool TryJoinRoom();
  void ProcessMessage(const InGamePacket& packet);
  void ProcessTurn(const TurnNews& turn);
  void SendMessage(const WsGameMessage<void>& message);  // to the room
  void RemoveSelfFromRoom();

 private:
  void DoDiceRollAfterDelay(double seconds);
  void MovePawnAfterDelay(double seconds);
  void DoDiceRoll();
  void MovePawn();

  LocalAIManager& manager_;
  LocalRoom& room_;
  std::string pid_, name_;
  int index_ = -1;
};
