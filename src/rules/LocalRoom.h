#pragma once
// A room of the app's own server: brings the messages of its players to the current state of the turn and lets one
// state follow the other. Who plays and where everything stands is in its LocalGameState.

#include <memory>
#include <string>

#include "protocol/RoomInfo.h"
#include "rules/AbstractLocalKelsa.h"
#include "rules/LocalGameState.h"

class LocalAIManager;
class LocalGameplayMessenger;
class LocalGameServer;
struct ClosePacket;
struct PowerupHelpQueryPacket;

class LocalRoom {
 public:
  // Waits for players at once.
  LocalRoom(LocalGameServer& server, LocalGameplayMessenger& messenger, const GameRule& rule, GameType gameType,
            bool isSimulating, bool isVideoAudioEnabled);
  ~LocalRoom();

  const std::string& RoomId() const { return game_.InstanceId; }
  LocalGameState& Game() { return game_; }
  const LocalGameState& Game() const { return game_; }
  LocalAIManager& AIManager() { return *aIManager_; }
  const ::RoomInfo& RoomInfo() const { return roomInfo_; }
  bool IsVideoChatEnabled() const { return isVideoAudioEnabled_; }
  ::RoomState State() const { return roomState_; }
  bool IsActive() const { return roomState_ == RoomState::ACTIVE; }

  // ---- Players

  // False when the pid was here before, or the game has begun.
  bool AddUser(LocalGameState::PlayerPtr player, bool autoSit);
  void TrySitOnTable(LocalGameState::PlayerPtr player);
  bool RemoveUser(const std::string& pid);
  void ProcessStandup(int index);
  void ProcessClosePacket(const ClosePacket& packet);
  void ProcessPowerupHelpQueryPacket(const PowerupHelpQueryPacket& packet);

  // ---- The turn

  // An action of a player, for the current state.
  void ProcessMessage(const std::string& pid, const WsGameMessage<void>& packet);
  void CompleteKelsa();  // the next state follows
  void SkipToKelsa(KelsaPtr kelsa);
  const KelsaPtr& CurrentKelsa() const { return localGameKelsa_; }

  void OnGameStart();
  void OnGameEnd();
  void DeactivateRoom() { roomState_ = RoomState::INACTIVE; }

  // The local player's re-rolls
  int RoomReRollCount = 0, RoomReRollPrice = 0;

 private:
  int GetAvailableIndex() const;
  std::string GetTeamIdForNewUser() const;
  void AddUserToTeam(LocalGamePlayer& player);

  LocalGameServer& server_;
  LocalGameplayMessenger& messenger_;
  std::unique_ptr<LocalAIManager> aIManager_;
  LocalGameState game_;
  KelsaPtr localGameKelsa_;  // held by its callers, too: a state may replace itself while it works
  ::RoomState roomState_ = RoomState::WAITING_FOR_PLAYERS;
  ::RoomInfo roomInfo_;
  bool isVideoAudioEnabled_;
};
