#pragma once
// A room of the app's own server: brings the messages of its players to the current state of the turn and lets one
// state follow the other. Who plays and where everything stands is in its LocalGameState.

#include <map>
#include <memory>
#include <string>

#include "engine/Object.h"
#include "protocol/RoomInfo.h"
#include "rules/AbstractLocalKelsa.h"
#include "rules/LocalGameState.h"
#include "rules/LocalSimulationHandler.h"

class InGamePacket;
class LocalAIManager;
class LocalGameplayMessenger;
class LocalGameServer;
struct ClosePacket;
struct PowerupHelpQueryPacket;
struct RoomJoinAckPacket;

class LocalRoom {
 public:
  // Waits for players at once.
  LocalRoom(LocalGameServer& server, LocalGameplayMessenger& messenger, LocalGameState game, bool isVideoAudioEnabled);
  ~LocalRoom();

  const std::string& RoomId() const { return game_.InstanceId; }
  LocalGameState& Game() { return game_; }
  const LocalGameState& Game() const { return game_; }
  LocalAIManager& AIManager();
  const LocalSimulationHandler& SimulationHandler() const { return simulationHandler_; }
  const ::RoomInfo& RoomInfo() const { return roomInfo_; }
  bool IsVideoChatEnabled() const { return isVideoAudioEnabled_; }
  ::RoomState State() const { return roomState_; }
  bool IsActive() const { return roomState_ == RoomState::ACTIVE; }

  // ---- Players

  // False when the pid was here before, or the game has begun; he can't come in later either.
  bool AddUser(LocalGameState::PlayerPtr player, bool autoSit);
  void TrySitOnTable(const LocalGameState::PlayerPtr& player);
  void ReplaceUser(const LocalGameState::PlayerPtr& player);  // takes the place of who sits at his seat
  bool RemoveUser(const std::string& pid);                    // false when he was never here
  void RemoveUserFromTeam(const LocalGamePlayer& player);
  void ProcessStandup(int index);
  void KeepSeat(const std::string& pid, int seat) { keptSeats_[pid] = seat; }  // until he comes
  void ProcessClosePacket(const ClosePacket& packet);
  void ProcessPowerupHelpQueryPacket(const PowerupHelpQueryPacket& packet);

  // ---- The turn

  // An action of a player, for the current state.
  void ProcessMessage(const std::string& pid, const WsGameMessage<void>& packet);
  void CompleteKelsa();                                             // the next state follows
  void SkipToKelsa(KelsaPtr kelsa);                                 // without completing the current one
  const KelsaPtr& CurrentKelsa() const { return localGameKelsa_; }  // null after a fault

  void OnGameStart();
  void OnGameEnd();  // of the online game
  void TellThatPairMustBreak();
  void DeactivateRoom() { roomState_ = RoomState::INACTIVE; }
  void ActivateRoom() { roomState_ = RoomState::ACTIVE; }

  // ---- A room that follows an online game

  void InitUsingRoomJoinAck(const RoomJoinAckPacket& packet);
  void ProcessSimulationPacket(const InGamePacket& packet) {
    simulationHandler_.ProcessSimulationPacket(*this, packet);
  }
  void ResetGameState();  // for a rematch

  bool IsInReRollTimeOut = false;
  int RoomReRollCount = 0, RoomReRollPrice = 0, RoomReRollNextPrice = 0;  // the local player's

 private:
  void HandTurnOn();
  // Who is left gets his place, and `leaver` none.
  void EndGameWithout(const LocalGamePlayer& leaver);
  int GetAvailableIndex(const std::string& pid) const;
  void PutPawns(LocalGamePlayer& player) const;
  std::string GetTeamIdForNewUser(int seat) const;
  void AddUserToTeam(LocalGamePlayer& player);

  LocalGameServer& server_;
  LocalGameplayMessenger& messenger_;
  engine::Ref<LocalAIManager> aIManager_;
  LocalGameState game_;
  LocalSimulationHandler simulationHandler_;
  KelsaPtr localGameKelsa_;  // held by its callers, too: a state may replace itself while it works
  std::map<std::string, int> keptSeats_;
  std::string stoodUpInTurn_;  // his pid; the others hear of the next turn when he leaves
  ::RoomState roomState_ = RoomState::WAITING_FOR_PLAYERS;
  ::RoomInfo roomInfo_;
  bool isVideoAudioEnabled_;
};
