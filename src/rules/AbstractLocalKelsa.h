#pragma once
// One state of a room's turns. The room offers it the actions of players; when it has done its work, the room asks it
// for the next one. A state that needs no input completes itself as it starts, so one action may run several of them.

#include <memory>
#include <string>

#include "rules/LocalGameState.h"

class LocalGameplayMessenger;
class LocalRoom;
template <class T>
struct WsGameMessage;

class AbstractLocalKelsa {
 public:
  virtual ~AbstractLocalKelsa() = default;

  void Initialize(LocalRoom& room, LocalGameplayMessenger& messenger) {
    room_ = &room;
    messenger_ = &messenger;
  }
  virtual void StartKelsa(LocalGameState& game) = 0;
  // True when the action was taken.
  virtual bool ProcessUserInput(LocalGameState& game, const std::string& pid, const WsGameMessage<void>& packet) = 0;
  // Does the work and says by GameStateEnum what comes next.
  virtual void ProcessKelsa(LocalGameState& game) = 0;
  virtual std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game) = 0;  // null for none
  std::string GetKelsaName() const;

 protected:
  LocalRoom* room_ = nullptr;
  LocalGameplayMessenger* messenger_ = nullptr;
};

using KelsaPtr = std::shared_ptr<AbstractLocalKelsa>;
