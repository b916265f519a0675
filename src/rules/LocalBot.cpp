#include "rules/LocalBot.h"

#include "protocol/GameMessages.h"
#include "protocol/OutgoingMessages.h"
#include "protocol/RoomStateMessages.h"
#include "protocol/RoomUpdateMessages.h"
#include "protocol/TurnMessages.h"
#include "rules/LocalAIManager.h"
#include "rules/LocalRoom.h"
#include "rules/RoomRules.h"
#include "rules/RoomTelemetry.h"

LocalBot::LocalBot(LocalAIManager& manager, LocalRoom& room, int number)
    : manager_(manager),
      room_(room),
      pid_(fmt::format("{}{}", LocalGamePlayer::kBotPid, number)),
      name_(fmt::format("Bot {}", number)) {}

bool LocalBot::TryJoinRoom() {
  auto player = std::make_shared<LocalGamePlayer>();
  player->InitForLocalGame(pid_, name_);
  return room_.AddUser(std::move(player), true);
}

void LocalBot::ProcessMessage(const InGamePacket& packet) {
  constexpr double kBeforeMove = 0.5;  // seconds between its roll and its move
  if (auto* ack = dynamic_cast<const RoomJoinAckPacket*>(&packet)) {
    if (!ack->PlayerInfoMap) return;
    auto own = ack->PlayerInfoMap->find(pid_);
    if (own != ack->PlayerInfoMap->end()) index_ = own->second.index;
  } else if (index_ == -1) {
    return;  // without a seat it has no turn
  } else if (auto* move = dynamic_cast<const PawnMoveAckPacket*>(&packet)) {
    const double shown = GetDiceRollDelay(move->PawnProgressArray, move->CaptureInfoArray);
    if (move->NextIndex == index_) DoDiceRollAfterDelay(shown);
    if (move->Index == index_ && move->NextIndex == -1) MovePawnAfterDelay(shown);
  } else if (auto* roll = dynamic_cast<const DiceRollAckPacket*>(&packet)) {
    const double shown = GetDiceRollDelay(roll->PawnProgressArray, roll->CaptureInfoArray, roll->SelfCaptureInfoArray);
    if (roll->NextIndex == index_) DoDiceRollAfterDelay(shown);
    if (roll->Index == index_ && roll->NextIndex == -1)
      roll->IsWasteTurn ? DoDiceRollAfterDelay(shown) : MovePawnAfterDelay(kBeforeMove);
  } else if (auto* start = dynamic_cast<const BootCollectPacket*>(&packet)) {
    if (start->CurrentIndex == index_) DoDiceRollAfterDelay(GetDiceRollDelay());
  } else if (auto* update = dynamic_cast<const RoomUpdatePacket*>(&packet)) {
    auto* leave = dynamic_cast<const UserLeavePacket*>(update->HackyPacket.get());
    if (leave && leave->NextIndex == index_) DoDiceRollAfterDelay(GetDiceRollDelay());  // who left had the turn
  } else if (dynamic_cast<const GameEndPacket*>(&packet) || dynamic_cast<const ForceKickPacket*>(&packet)) {
    RemoveSelfFromRoom();
  }
}

double LocalBot::GetDiceRollDelay(const std::vector<PawnProgressInfo>& moved,
                                  const std::vector<CaptureMetaInfo>& captured,
                                  const std::vector<CaptureMetaInfo>& selfCaptured) const {
  return 1 + RoomTelemetry::GetTimeForPawnMovement(room_.Game(), moved, captured, selfCaptured) / 1000.0;
}

// What comes due after the end finds no computer player any more.
void LocalBot::DoDiceRollAfterDelay(double seconds) {
  manager_.After("roll", seconds, [&manager = manager_, pid = pid_] {
    if (LocalBot* bot = manager.GetBotByPid(pid)) bot->DoDiceRoll();
  });
}

void LocalBot::MovePawnAfterDelay(double seconds) {
  manager_.After("move", seconds, [&manager = manager_, pid = pid_] {
    if (LocalBot* bot = manager.GetBotByPid(pid)) bot->MovePawn();
  });
}

void LocalBot::DoDiceRoll() { SendMessage(DiceRollActionPacket(index_, "0")); }

void LocalBot::MovePawn() {
  if (auto move = RoomRules::ChooseMove(room_.Game(), index_))
    SendMessage(PawnMoveActionPacket(move->Index, move->PawnId, move->MoveIndex));
}

void LocalBot::SendMessage(const WsGameMessage<>& message) { room_.ProcessMessage(pid_, message); }

// Not within the message, which still goes to the others.
void LocalBot::RemoveSelfFromRoom() {
  manager_.After("leave", 0, [&manager = manager_, pid = pid_] { manager.RemoveBot(pid); });
}
