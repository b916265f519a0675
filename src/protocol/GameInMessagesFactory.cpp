#include "protocol/GameInMessagesFactory.h"

#include "foundation/Texts.h"
#include "protocol/PacketConstants.h"
#include "protocol/RoomUpdateMessages.h"

using engine::Json;

namespace {

void FillByName(void* packet, const engine::FieldTable& fields, const Json& data) {
  std::size_t next = 0;
  for (const auto& [key, value] : data.Members())
    if (const engine::Field* field = engine::FindField(fields, key, next))
      engine::ReadTyped(static_cast<char*>(packet) + field->offset, *field->type, value);
}

template <class T>
std::unique_ptr<InGamePacket> Make(const Json& data) {
  auto packet = std::make_unique<T>();
  if constexpr (engine::HasFields<T>) FillByName(packet.get(), engine::FieldsOf(*packet), data);
  packet->Deserialize(data);
  return packet;
}

struct Row {
  std::string_view id;
  std::unique_ptr<InGamePacket> (*make)(const Json& data);
};

constexpr Row kPackets[] = {
    {"HB", Make<HeartBeatPacket>},          {"RU", Make<RoomUpdatePacket>},  {"CK", Make<CloseConnectionAckPacket>},
    {"FK", Make<ForceKickPacket>},          {"RMA", Make<RematchAckPacket>}, {"RMI", Make<RematchRequestAckPacket>},
    {"RMD", Make<RematchDeclineAckPacket>}, {"RP", Make<RejoinPacket>},
};

}  // namespace

std::unique_ptr<InGamePacket> GameInMessagesFactory::Decode(std::string_view msgData) {
  if (!Utils::Trim(msgData).starts_with('{')) return nullptr;
  Json message = Json::Parse(msgData);
  Json id = message[PacketConstants::HEADER::MESSAGE_ID];
  if (!id.IsText()) return nullptr;
  for (const Row& row : kPackets)
    if (row.id == id.Text()) return row.make(message[PacketConstants::HEADER::MESSAGE_PARAMS]);
  return nullptr;
}
