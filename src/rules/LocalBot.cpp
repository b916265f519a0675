#include "rules/LocalBot.h"

#include "protocol/RoomStateMessages.h"
#include "rules/LocalRoom.h"

LocalBot::LocalBot(LocalRoom& room, int number)
    : room_(room), pid_(fmt::format("{}{}", LocalGamePlayer::kBotPid, number)), name_(fmt::format("Bot {}", number)) {}

bool LocalBot::TryJoinRoom() {
  auto player = std::make_shared<LocalGamePlayer>();
  player->InitForLocalGame(pid_, name_);
  return room_.AddUser(std::move(player), true);
}

void LocalBot::ProcessMessage(const InGamePacket& packet) {
  if (auto* ack = dynamic_cast<const RoomJoinAckPacket*>(&packet)) {
    if (!ack->PlayerInfoMap) return;
    auto own = ack->PlayerInfoMap->find(pid_);
    if (own != ack->PlayerInfoMap->end()) index_ = own->second.index;
  }
}
