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
  } else if (auto* start = dynamic_cast<const BootCollectPacket*>(&packet)) {
    if (start->CurrentIndex == index_) RollAfter(GetDiceRollDelay());
  } else if (auto* roll = dynamic_cast<const DiceRollAckPacket*>(&packet)) {
    const double shown = GetDiceRollDelay(roll->PawnProgressArray, roll->CaptureInfoArray, roll->SelfCaptureInfoArray);
    if (roll->NextIndex == index_) RollAfter(shown);
    if (roll->Index == index_ && roll->NextIndex == -1) roll->IsWasteTurn ? RollAfter(shown) : MoveAfter(kBeforeMove);
  } else if (auto* move = dynamic_cast<const PawnMoveAckPacket*>(&packet)) {
    const double shown = GetDiceRollDelay(move->PawnProgressArray, move->CaptureInfoArray);
    if (move->NextIndex == index_) RollAfter(shown);
    if (move->Index == index_ && move->NextIndex == -1) MoveAfter(shown);
  } else if (auto* update = dynamic_cast<const RoomUpdatePacket*>(&packet)) {
    auto* leave = dynamic_cast<const UserLeavePacket*>(update->HackyPacket.get());
    if (leave && leave->NextIndex == index_) RollAfter(GetDiceRollDelay());  // who left had the turn
  } else if (dynamic_cast<const GameEndPacket*>(&packet) || dynamic_cast<const ForceKickPacket*>(&packet)) {
    manager_.After("leave", 0, [&manager = manager_, pid = pid_] { manager.RemoveBot(pid); });
  }
}

double LocalBot::GetDiceRollDelay(const std::vector<PawnProgressInfo>& moved,
                                  const std::vector<CaptureMetaInfo>& captured,
                                  const std::vector<CaptureMetaInfo>& selfCaptured) const {
  return 1 + RoomTelemetry::GetTimeForPawnMovement(room_.Game(), moved, captured, selfCaptured) / 1000.0;
}

// What comes due after the end finds no computer player any more.
void LocalBot::RollAfter(double seconds) {
  manager_.After("roll", seconds, [&manager = manager_, pid = pid_] {
    if (LocalBot* bot = manager.GetBotByPid(pid)) bot->DoDiceRoll();
  });
}

void LocalBot::MoveAfter(double seconds) {
  manager_.After("move", seconds, [&manager = manager_, pid = pid_] {
    if (LocalBot* bot = manager.GetBotByPid(pid)) bot->MovePawn();
  });
}

void LocalBot::DoDiceRoll() { room_.ProcessMessage(pid_, DiceRollActionPacket(index_, "0")); }

void LocalBot::MovePawn() {
  if (auto move = RoomRules::ChooseMove(room_.Game(), index_))
    room_.ProcessMessage(pid_, PawnMoveActionPacket(move->Index, move->PawnId, move->MoveIndex));
}
