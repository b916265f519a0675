#pragma once
// A game server inside the app, for offline games: it speaks the messages of the online ones, seats players in rooms
// and brings the answers back. All its work is done on the main thread, inside the call that asked for it.

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/Event.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "foundation/Enums.h"
#include "protocol/InGamePacket.h"
#include "protocol/OfflineConnection.h"
#include "rules/LocalGameplayMessenger.h"

class LocalGamePlayer;
class LocalRoom;

class LocalGameServer : public engine::System, public OfflineServer {
 public:
  static constexpr std::string_view SimulationId = "sim";  // the session of the predictor, which has no connection

  static LocalGameServer& Instance();
  LocalGameServer() : messenger_(*this) {}
  ~LocalGameServer() override;

  // ---- The connections of local players; their URL is the id of the session

  bool HasSession(const std::string& id) const override;
  void OnConnectionCreated(OfflineConnection& connection) override;
  void OnMessage(OfflineConnection& connection, const std::string& text) override;
  void CloseConnection(OfflineConnection& connection) override;
  void Stop(OfflineConnection& connection) { connection.OfflineOnClose(); }

  // ---- The predictor of online games

  void OnClientMessage(const WsGameMessage<>& message);
  void OnServerMessage(const InGamePacket& packet);
  // Takes the answers, inside those calls.
  std::function<void(std::unique_ptr<InGamePacket>)> SimulationMsg = [](std::unique_ptr<InGamePacket>) {};
  engine::Event<> OnGameEnded;  // the online game is over

  engine::Event<> OnPairMustBreak;  // by the move that a player now makes: his double opens his only pair

  // ---- Rooms and their players

  // None for a rule type or a game type that there is not.
  std::shared_ptr<LocalRoom> CreateNewRoom(RuleType ruleType, GameType gameType, bool simulatingRoom,
                                           bool isVideoAudioEnabled);
  void AddUserToRoom(const std::string& sessionId, const std::string& roomId, std::shared_ptr<LocalGamePlayer> player,
                     bool autoSit);
  void RemoveUserFromServer(std::string pid);
  void RemoveRoomFromServer(std::string roomId);
  int RoomCount() const { return static_cast<int>(roomIdToRoomMap_.size()); }
  bool IsOnDevice = true;  // else it is part of a game server, and keeps also rooms in which no game runs

  std::string GetPidFromSessionId(const std::string& sessionId) const;  // empty for none
  std::shared_ptr<LocalRoom> GetRoomFromSessionId(const std::string& sessionId) const;
  void SendMessage(const std::string& pid, const std::string& text);  // nothing for who has no session

 private:
  using Ids = std::unordered_map<std::string, std::string>;

  std::shared_ptr<LocalRoom> FindRoom(const std::string& roomId) const;
  bool HasUsers(const std::string& roomId) const;
  void DestroyRoom(const std::string& roomId);

  LocalGameplayMessenger messenger_;
  std::unordered_map<std::string, engine::Ref<OfflineConnection>> sessionIdToConnectionMap_;
  Ids pidToSessionIdMap_, sessionIdToPidMap_, pidToRoomIdMap_;
  std::unordered_map<std::string, std::shared_ptr<LocalRoom>> roomIdToRoomMap_;
};
