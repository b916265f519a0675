#include "protocol/GameInMessagesFactory.h"

#include "foundation/Texts.h"
#include "protocol/GameMessages.h"
#include "protocol/PacketConstants.h"
#include "protocol/RoomStateMessages.h"
#include "protocol/RoomUpdateMessages.h"
#include "protocol/SocialMessages.h"
#include "protocol/TurnMessages.h"

using engine::Json;

namespace {

void FillByName(void* packet, const engine::FieldTable& fields, const Json& data) {
  std::size_t next = 0, shortest = std::string::npos;  // most keys are no names, but shorter
  for (const engine::Field& field : fields) shortest = std::min(shortest, field.name.size());
  for (const auto& [key, value] : data.Members())
    if (const engine::Field* field = key.size() < shortest ? nullptr : engine::FindField(fields, key, next))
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
    {"RA", Make<RoomJoinAckPacket>},
    {"HB", Make<HeartBeatPacket>},
    {"GE", Make<GameEndPacket>},
    {"RK", Make<ReconnectAckPacket>},
    {"RIA", Make<ReinitializeAckPacket>},
    {"RE", Make<RoomJoinUpdatePacket>},
    {"RU", Make<RoomUpdatePacket>},
    {"DRA", Make<DiceRollAckPacket>},
    {"BC", Make<BootCollectPacket>},
    {"PPA", Make<PawnMoveAckPacket>},
    {"AP", Make<AutoplayPacket>},
    {"LU", Make<LevelUpdatePacket>},
    {"PG", Make<RoomPlayerGiftPacket>},
    {"MQR", Make<MoveQueryResponsePacket>},
    {"CK", Make<CloseConnectionAckPacket>},
    {"FK", Make<ForceKickPacket>},
    {"SO", Make<SocialInPacket>},
    {"VP", Make<ProfileGetPacket>},
    {"QN", Make<QuestNotificationPacket>},
    {"ACN", Make<AchievementNotificationPacket>},
    {"RMA", Make<RematchAckPacket>},
    {"RMI", Make<RematchRequestAckPacket>},
    {"RMD", Make<RematchDeclineAckPacket>},
    {"IGI", Make<InGameInvitePacket>},
    {"FU", Make<FriendRequestUpdatePacket>},
    {"FRN", Make<FriendRequestNudgePacket>},
    {"RP", Make<RejoinPacket>},
    {"VCU", Make<InGameVideoChatInviteUpdatePacket>},
    {"PJVER", Make<PlayerJoinVideoEnabledRoomUpdate>},
    {"TPN", Make<TaskProgressNotificationPacket>},
    {"IGR", Make<InGameRewardsPacket>},
    {"RWB", Make<ReplaceWithBotMessage>},
    {"RTWB", Make<ReplaceWithBotMessage>},
    {"BCP", Make<BuyCollectibleResponsePacket>},
};

}  // namespace

std::unique_ptr<InGamePacket> GameInMessagesFactory::Decode(std::string_view msgData) {
  if (!Utils::Trim(msgData).starts_with('{')) return nullptr;
  Json message = Json::Parse(msgData);
  Json id = message[PacketConstants::HEADER::MESSAGE_ID];
  if (!id.IsText()) return nullptr;
  const std::string name = id.Text();
  for (const Row& row : kPackets)
    if (row.id == name) return row.make(message[PacketConstants::HEADER::MESSAGE_PARAMS]);
  return nullptr;
}
