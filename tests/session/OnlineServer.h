#pragma once
// The app's own game server behind a WebSocket, as if it stood on the net. It adds what that one never has to say:
// heartbeats, and the whole state of a room.

#include <mutex>

#include "protocol/OfflineConnection.h"
#include "protocol/OutgoingMessages.h"
#include "protocol/PacketConstants.h"
#include "protocol/Wire.h"
#include "rules/RoomRules.h"
#include "session/RoomTexts.h"
#include "session/Table.h"
#include "support/Peers.h"

class OnlineServer : public engine::Component {
 public:
  std::string Address() const { return peer_.Address("ws"); }
  int Connections() const { return peer_.Connections(); }
  int AnswersToLose = 0;
  int Actions = 0;  // of the player, that it has heard

  void CloseConnection() {
    std::lock_guard lock(mutex_);
    if (wire_) std::exchange(wire_, nullptr)->Write(peers::Wire::Frame(8, ""));
  }

 protected:
  void OnCreate() override {
    player_ = OfflineConnection::Create(kOnlineSession);
    player_->OnMessage({this, [this](Connection&, const std::string& text) { Say(text); }});
    LocalGameServer::Instance().OnConnectionCreated(*player_);
    Every("heartbeat", 5, 5, [this] { Say(MessageText("HB", {})); });
  }
  void OnFrame() override {
    std::vector<std::string> heard;
    {
      std::lock_guard lock(mutex_);
      heard.swap(heard_);
    }
    for (const std::string& text : heard) Answer(engine::Json::Parse(text), text);
  }

 private:
  void Listen(peers::Wire& wire) {
    wire.Upgrade();
    {
      std::lock_guard lock(mutex_);
      wire_ = &wire;
    }
    struct Leave {
      OnlineServer& server;
      peers::Wire& wire;
      ~Leave() {
        std::lock_guard lock(server.mutex_);
        if (server.wire_ == &wire) server.wire_ = nullptr;
      }
    } leave{*this, wire};
    while (true) {
      std::string text = wire.Hear();
      std::lock_guard lock(mutex_);
      heard_.push_back(std::move(text));
    }
  }

  void Say(const std::string& text) {
    std::lock_guard lock(mutex_);
    if (AnswersToLose > 0)
      --AnswersToLose;
    else if (wire_)
      wire_->Say(text);
  }

  void Answer(const engine::Json& message, const std::string& text) {
    const std::string id = message["MI"].Text();
    if (id == ActionParams::kMessageId) ++Actions;
    if (id == ReconnectPacketParams::kMessageId) return Say(WholeState("RK"));
    if (id == ActionParams::kMessageId && message["MP"]["PT"].Int() == ReinitializePacketParams().PT)
      return Say(WholeState("RIA"));
    LocalGameServer::Instance().OnMessage(*player_, text);
    if (id == RoomJoinPacketParams::kMessageId)  // a computer player comes, and the game begins
      LocalGameServer::Instance().OnMessage(*player_, MessageText(GameStartActionPacket(false, 1)));
  }

  static std::string WholeState(const char* id) {
    namespace FID = PacketConstants::FID;
    const auto room = LocalGameServer::Instance().GetRoomFromSessionId(kOnlineSession);
    const LocalGameState& game = room->Game();
    SeatRecords seats;
    for (const auto& [index, player] : game.SeatedPlayers()) {
      SeatRecord& seat = seats[player->Pid];
      seat = {.pid = player->Pid, .name = player->Name, .index = index, .pawns = player->PawnPos()};
      if (index != game.CurrentIndex) continue;
      seat.previousDiceRoll = player->PrevDiceRollValue;
      for (const auto& [value, pawns] : RoomRules::GeneratePawnHighlightMetaNew(game, index))
        for (const PawnIdentifier& pawn : pawns)
          seat.highlight[value].push_back(
              {pawn.UserIndex, pawn.PawnId,
               player->GetMoveIndexFromValue(value, player->GetHighestAvailablePriority())});
    }
    return MessageText(id, {{FID::RESULT, true},
                            {FID::ROOM_ID, room->RoomId()},
                            {FID::INSTANCE_ID, room->RoomId()},
                            {FID::SESSION_KEY, "0"},
                            {FID::INDEX, game.CurrentIndex},
                            {FID::ROOM_STATE, room->State()},
                            {FID::RULE_TYPE, game.RuleType()},
                            {FID::GAME_TYPE, GameType::TYPE_1v1},
                            {FID::PLAYER_INFO, seats}});
  }

  std::mutex mutex_;
  peers::Wire* wire_ = nullptr;  // to the player, while he is connected
  std::vector<std::string> heard_;
  engine::Ref<OfflineConnection> player_;
  peers::Peer peer_{[this](peers::Wire& wire) { Listen(wire); }};  // goes first: its threads use the rest
};
