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
  virtual bool ProcessUserInput(LocalGameState&, const std::string& pid, const WsGameMessage<void>& packet) {
    return false;
  }
  // Does the work and says by GameStateEnum what comes next.
  virtual void ProcessKelsa(LocalGameState& game) = 0;
  // Null for none. Here what may follow every state of a running game: somebody's turn, or the end.
  virtual std::shared_ptr<AbstractLocalKelsa> GetNextKelsa(LocalGameState& game);
  std::string GetKelsaName() const;

 protected:
  // A tester sets the next dice of the player whose turn it is; false for any other action.
  static bool TakeDebugDice(LocalGameState& game, const WsGameMessage<void>& packet);

  LocalRoom* room_ = nullptr;
  LocalGameplayMessenger* messenger_ = nullptr;
};

using KelsaPtr = std::shared_ptr<AbstractLocalKelsa>;
