#pragma once
// Keeps a room in step with an online game, to predict the local player's own rolls and moves. Off in offline rooms.

#include <string>

class InGamePacket;
class LocalGameState;
template <class T>
struct WsGameMessage;

class LocalSimulationHandler {
 public:
  LocalSimulationHandler() = default;
  LocalSimulationHandler(std::string simulatingPid, bool simulating)
      : simulatingPid_(std::move(simulatingPid)), simulating_(simulating) {}

  const std::string& SimulatingPid() const { return simulatingPid_; }  // the local player's, empty until known
  bool IsSimulating() const { return simulating_; }
  bool BlockPacketToClient() const { return blockPacketToClient_; }  // the answers of the room go nowhere

  // An action can be played ahead; a roll only with the dice that the server has told.
  bool CanProcessPacket(const LocalGameState& game, const WsGameMessage<void>& packet);
  void ProcessSimulationPacket(const InGamePacket&) {}

 private:
  std::string simulatingPid_;
  bool simulating_ = false, blockPacketToClient_ = false;
};
