#pragma once
// The messages of the router, {"HD":"ST","UR":"SC",...}: which service one is for or from, what it is about, and its
// payload. Those of the services are in StatusMessages.h and LeagueMessages.h.

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Json.h"
#include "protocol/PacketConstants.h"

// ---- To the router

template <class T>
struct WsRouterMessage {
  std::string HD, UR;   // service, operation
  std::string PID;      // the player
  std::int64_t SQ = 0;  // counts the messages to the service; 0 for one that is not counted
  T PY;

  WsRouterMessage() = default;
  WsRouterMessage(std::string_view service, std::string_view uri, std::int64_t seqId, std::string pid, T payload)
      : HD(service), UR(uri), PID(std::move(pid)), SQ(seqId), PY(std::move(payload)) {}

  FIELDS(HD, UR, PID, SQ, PY)
};

struct SequenceMapping {
  int ST = 0;  // of the status service

  FIELDS(ST)
};

struct JoinRouterPacketParams {
  int CV = 0;  // version of the client
  std::string IO, DU;
  bool AL = false;  // no join has been acknowledged yet
  SequenceMapping SSQ, CSQ;

  FIELDS(CV, IO, DU, AL, SSQ, CSQ)
};

using SequenceMap = std::map<std::string, int, std::less<>>;  // by service

struct JoinRouterPacket : WsRouterMessage<JoinRouterPacketParams> {
  JoinRouterPacket(std::string pid, std::string deviceId, int clientVersion, std::string installSource,
                   const SequenceMap& clientSequence, const SequenceMap& serviceSequence, bool isFirstTime);
};

struct LeagueServiceConnectPacketParams {
  std::int64_t ILU = 0, CLU = 0;  // when the players' list and the configuration were last updated
  std::string LI;                 // the league

  FIELDS(ILU, CLU, LI)
};

// The controller fills in player and sequence id.
struct LeagueServiceConnectPacket : WsRouterMessage<LeagueServiceConnectPacketParams> {
  LeagueServiceConnectPacket(std::int64_t infoLastUpdated, std::int64_t configLastUpdated, std::string leagueId)
      : WsRouterMessage(PacketConstants::ROUTER_SERVICE::LEAGUES, PacketConstants::ROUTER_URI::SERVICE_CONNECT, 0, "",
                        {infoLastUpdated, configLastUpdated, std::move(leagueId)}) {}
};

struct StatusSendPayload {
  int status = 0;  // PlayerStatus
  std::string param1;

  FIELDS(status, param1)
};

struct DummyPayload {
  FIELDS()
};

// ---- From the router

// As for InGamePacket, FIELDS names what is also taken from members called like the field itself, before Deserialize.
class InRouterPacket {
 public:
  std::string ServiceName, UR;
  int SeqId = 0;

  virtual ~InRouterPacket() = default;
  virtual void Deserialize(const engine::Json& data) = 0;
};

// The join is accepted.
struct RouterJoinAckPacket : InRouterPacket {
  std::vector<std::string> RouterServices;  // that are there

  void Deserialize(const engine::Json& data) override;

  FIELDS(RouterServices)
};

// The client is sent away.
struct ConnectionRejectPacket : InRouterPacket {
  void Deserialize(const engine::Json&) override {}
};

struct RouterServiceConnectAckPacket : InRouterPacket {
  void Deserialize(const engine::Json&) override {}
};

// A service wants to be connected anew.
struct RouterServiceReconnectPacket : InRouterPacket {
  void Deserialize(const engine::Json&) override {}
};

namespace RouterInMessageFactory {

// None for what is no JSON object and for operations that nobody listens to. A payload that its packet can't read
// throws.
std::unique_ptr<InRouterPacket> Decode(std::string_view text);

}  // namespace RouterInMessageFactory
