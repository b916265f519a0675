#pragma once
// A computer player. It has a seat like everybody else and hears what a client would hear; its pawns and moves are
// those that the room keeps under its pid.

#include <string>

class InGamePacket;
class LocalRoom;

class LocalBot {
 public:
  LocalBot(LocalRoom& room, int number);

  const std::string& Pid() const { return pid_; }
  int Index() const { return index_; }  // its seat, -1 until the room has told it

  bool TryJoinRoom();
  void ProcessMessage(const InGamePacket& packet);

 private:
  LocalRoom& room_;
  std::string pid_, name_;
  int index_ = -1;
};
