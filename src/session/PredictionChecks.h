#pragma once
// Whether the game server has answered as it was predicted. The first difference is counted, and most are reported to
// the backend, by a request of the sender.

namespace engine {
class Component;
}
struct DiceRollAckPacket;
struct PawnMoveAckPacket;

bool WasDiceRollSimulationCorrect(engine::Component& sender, const DiceRollAckPacket& server,
                                  const DiceRollAckPacket& predicted);
bool WasPawnMoveSimulationCorrect(engine::Component& sender, const PawnMoveAckPacket& server,
                                  const PawnMoveAckPacket& predicted);
