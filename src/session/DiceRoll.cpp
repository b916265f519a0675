// The answer to a roll, of whoever rolled. The model has changed before the first step is queued, and the order of the
// steps is the order in which the player sees them.

#include "actions/ActionController.h"
#include "actions/AutoPlaySteps.h"
#include "actions/DiceSteps.h"
#include "actions/GeneralActions.h"
#include "actions/HighlightSteps.h"
#include "actions/MoveSteps.h"
#include "actions/NoticeSteps.h"
#include "actions/PowerupSteps.h"
#include "actions/ResultSteps.h"
#include "actions/TurnSteps.h"
#include "config/ExperimentController.h"
#include "foundation/Names.h"
#include "foundation/Telemetry.h"
#include "protocol/TurnMessages.h"
#include "session/FeatureQuestions.h"
#include "session/GameController.h"
#include "session/TableQuestions.h"
#include "startup/UserController.h"

namespace {

constexpr float kSettle = 0.6f;  // seconds that dimmed dice are seen before the next thing happens

std::vector<int> ValuesOf(const GamePlayer& player, int d0, int d1) {
  std::vector<int> values;
  if (d0 == d1) values.push_back(d0);  // a double offers its value twice
  for (const auto& [value, pawns] : player.PawnHighlightMap) values.push_back(value);
  return values;
}

}  // namespace

void GameController::BeginAnswer(int& processed, int received, const char* what) {
  IsInAutoMoveCheck = true;
  IsAutoMoved = false;
  ++processed;
  Telemetry::Count({"debug", 1, "packet_counter", what, std::to_string(received), std::to_string(processed)});
}

GameController::BlockadeBreak GameController::CheckBlockadeBreak(int playerIndex,
                                                                 const PawnProgressInfo& firstMoved) const {
  const int from = firstMoved.MovementArray.empty() ? -1 : firstMoved.MovementArray[0];
  if (from == -1) return {};
  for (int pawn = 0; pawn < 4; ++pawn)
    if (pawn != firstMoved.PawnId && AskTable().pawnCell(playerIndex, pawn) == from) return {.IsBroken = true};
  if (!gameModel_->IsTeamGame()) return {};
  const std::vector<int> blockers = AskTable().blockers(from);
  return {.IsBroken = !blockers.empty(), .IsWithTeamMate = blockers.size() > 1 && blockers[0] != blockers[1]};
}

std::vector<int> GameController::ShowHighlights(const GamePlayer& player, const std::vector<int>& candidates,
                                                bool isAllowed) {
  std::vector<std::vector<PawnIdentifier>> pawns;
  std::vector<int> values;
  for (int value : candidates) {
    auto found = player.PawnHighlightMap.find(value);
    pawns.push_back(found == player.PawnHighlightMap.end() ? std::vector<PawnIdentifier>() : found->second);
    if (!pawns.back().empty()) values.push_back(value);
  }
  if (pawns.empty()) return values;
  pawns.resize(std::max<std::size_t>(pawns.size(), 2));
  Queue(ActionPawnHighlight::Create(player.Index, pawns[0], pawns[1], values, isAllowed && ShouldShowPawnHighlight(),
                                    -1));
  return values;
}

void GameController::HandTurnOn(int index, const char* from, std::int64_t timer, bool startsReRoll) {
  Queue(ActionStopPlayerTimer::Create(gameModel_->CurrentIndex));
  Queue(ActionSetPlayerTurn::Create(index, from, false, true, false));
  Queue(ActionStartPlayerTimer::Create(index, timer, startsReRoll));
}

void GameController::ShowResultAfter(const ActionPtr& result) {
  if (result) Queue(ActionStartInGameProgressionAndResultAnimation::Create(result, false));
}

// The moves that the server has made with the roll. True for a pawn that the third double has sent back.
bool GameController::PlayMovesOfRoll(const DiceRollAckPacket& packet, const ActionPtr& result, bool& canReset) {
  const auto& moved = packet.PawnProgressArray;
  ActionPawnMovement::Move move{.EndsGame = result != nullptr,
                                .CurrentPlayerIndex = packet.Index,
                                .NextIndex = packet.NextIndex,
                                .TurnTimer = packet.Timer};
  if (!moved.empty()) {
    numberOfPawnsMovedInCurrentTurn_ += static_cast<int>(moved.size());
    BlockadeBreak blockade;
    if (packet.DoubleDiceRoll[0] == packet.DoubleDiceRoll[1]) blockade = CheckBlockadeBreak(packet.Index, moved[0]);
    if (gameModel_->GetSecondsRemaining() < 1) ++numOfDelayedPackets_;
    move.PawnProgressList = moved;
    move.CaptureMetaList = packet.CaptureInfoArray;
    move.CanReset = canReset;
    move.HasBrokenBlockade = blockade.IsBroken;
    move.BlockedWithTeamMate = blockade.IsWithTeamMate;
    move.AutoPlay = true;
    Queue(ActionPawnMovement::Create(std::move(move)));
    ShowResultAfter(result);
    canReset = packet.CaptureInfoArray.empty();
    return false;
  }
  canReset = false;
  if (packet.SelfCaptureInfoArray.empty()) return false;
  Queue(ActionShowParcheesiNotif::Create(CenterNotifType::SELF_KILL, packet.Index, -1, -1));
  move.CaptureMetaList = packet.SelfCaptureInfoArray;
  move.NextIndex = -2;
  Queue(ActionPawnMovement::Create(std::move(move)));
  ShowResultAfter(result);
  return true;
}

void GameController::CountWin(const ::WinMeta& meta) {
  UserModel* user = UserController::GetCurrentUser();
  if (!user || meta.Index != MyIndex() || meta.Rank != 1 || gameModel_->GameType != ::GameType::TYPE_4p) return;
  user->TotalEarning += gameModel_->RoomInfo.WinAmount;
  if (GamePlayer* me = gameModel_->GetPlayerByIndex(MyIndex())) user->PawnCaptured += std::exchange(me->Captures, 0);
  ++user->GameWonPerMode[::GameType::TYPE_4p];
  ++user->GamesWon;
  if (meta.PiggyUserContribution > 0)
    AskFeatures().incrementPiggyWallet(meta.PiggyUserContribution + meta.PiggyGameContribution);
}

void GameController::HandTurnOnAfterRoll(const DiceRollAckPacket& packet, bool keepsBoard) {
  const ::Game& game = *gameModel_;
  if (game.CurrentIndex == packet.Index) return;
  if (game.NextIndex == -1) Telemetry::Count({"debug", 1, "curious_humus", "next_index_null"});
  AskTable().disableDiceOverlay(packet.Index);
  if (keepsBoard) return;
  Queue(ActionDelay::Create(kSettle));
  Queue(ActionSetPlayerTurn::Create(game.CurrentIndex, "GameController->ProcessDiceRollAck-3", false, true, false));
  Queue(ActionStartPlayerTimer::Create(game.CurrentIndex, packet.Timer, packet.isInReRollTimeOut));
}

// Whoever plays on, and whether the player or the server moves for him, is the same question after a roll and a move.
bool GameController::MayAutoMove(int index, int nextIndex, bool afterRoll) const {
  const FeatureQuestions& features = AskFeatures();
  if (RuleType() == ::RuleType::PARCHEESI && features.isParchisTutorialEnabled()) return false;
  if (index != MyIndex() || nextIndex != -1) return false;
  const GamePlayer* me = gameModel_->GetPlayerByIndex(index);
  if (me && me->AutoPlay && !waitingToTurnOffAutoBot_) return false;
  return !features.isFirstBotRoom() || features.canAutoMoveInFirstGame(afterRoll);
}

void GameController::ContinueTutorialAfterRoll(const DiceRollAckPacket& packet) {
  const auto [d0, d1] = packet.DoubleDiceRoll;
  if (!AskFeatures().isParchisTutorialEnabled() || packet.Index != MyIndex() || packet.NextIndex != -1) return;
  const bool isFives = d0 == 5 && d1 == 5;
  const bool isThree = d0 != 5 && d1 == 3 && (d0 == 4 || (d0 == 3 && Variant(ExperimentNames::PARCHISI_FTUE_M2) == 2));
  if (isFives || isThree) AskFeatures().processTutorialFlow(packet.Index, "processDiceRollAck");
}

void GameController::processDiceRollAck(const DiceRollAckPacket& packet) {
  if (quittingGame_) return;
  isFromProcessChaal_ = packet.isFromProcessChaal;
  if (notInSameRoom(packet.RoomId)) return;
  ::Game& game = *gameModel_;
  const int index = packet.Index;
  const bool isMine = index == MyIndex();
  const auto [d0, d1] = packet.DoubleDiceRoll;

  BeginAnswer(diceProcessCounter_, dicePacketCounter_, "dice_process");
  if (isMine && lastPowerup_ != "0" && lastPowerup_ != packet.PowerupId)
    Telemetry::Count({"debug", 1, "powerup_mismatch", lastPowerup_, packet.PowerupId, "", packet.RoomId});
  lastPowerup_ = "0";
  ResetBoardActions(false);
  if (isMine) GameEventSystem::Instance().TriggerEvent(GameEvents::DICE_ROLL_ACK_RCVD);
  game.ProcessDiceRollAck(packet);
  if (!IsParchisiMode())
    return QJLogger::LogException(fmt::format("Game mode not parchisi - RuleType: {}, GameType: {}",
                                              GameHelper::GetRuleTypeName(RuleType()),
                                              GameHelper::GetGameTypeName(GameType())));
  const GamePlayer* player = game.GetPlayerByIndex(index);
  if (!player) {  // he has left
    QJLogger::Log(fmt::format("GameController::processDiceRollAck nobody sits at {}", index));
    if (packet.NextIndex != -1) HandTurnOn(packet.NextIndex, "GameController->ProcessDiceRollAck", packet.Timer, false);
    return;
  }
  if (AskFeatures().isParchisTutorialEnabled() && AskFeatures().isParchisTutorialShowing())
    AskFeatures().hideTutorial(true, false, false);

  // ---- The dice
  numberOfPawnsMovedInCurrentTurn_ = 0;
  AutoMoveNotifCalledThisTurn = false;
  Queue(ActionStopPlayerTimer::Create(index));
  if (!AskFeatures().isParchisTutorialEnabled()) AskTable().refreshBlockades();
  Queue(ActionDiceRoll::Create(index, packet.DiceRoll, packet.DoubleDiceRoll, packet.isInReRollTimeOut));
  Queue(ActionDelay::Create(0.01f));
  const ActionPtr powerUps = ActionUpdatePowerUpStateV2::Create(packet.PowerupCount, packet.PowerupPrice);
  const ActionPtr reRolls = ActionUpdatePowerUp::Create(index, packet.ReRollPrice, packet.ReRollCount);
  if (packet.isInReRollTimeOut) {
    if (isMine) ActionController::Instance().RunActions({reRolls, powerUps});
    UpdateGameSummary();
    Cancel("BotStuckStat");
  }
  ContinueTutorialAfterRoll(packet);
  GamePlayer* me = game.GetPlayerByIndex(MyIndex());
  if (isMine && me) me->Captures += static_cast<int>(packet.CaptureInfoArray.size());
  waitingForAutoBotPacket = false;
  if (me) me->LastTurnCombinedValue = d0 + d1;

  // ---- What may be moved, and what the server has moved
  const bool hasMoved = !packet.PawnProgressArray.empty();
  const bool isChoice = packet.NextIndex == -1 || game.IsOfflineGame;
  bool canReset = isChoice && hasMoved && !player->PawnHighlightMap.empty();
  std::vector<int> values;
  if (isChoice && !hasMoved && !AskFeatures().isClassicTutorialStepOn())
    values = ShowHighlights(*player, ValuesOf(*player, d0, d1), packet.shouldShowPawnHighlight);

  ActionPtr result;
  if (packet.HasPlayerWinInfo) {
    CountWin(packet.WinMeta);
    result = ActionShowGameResultPopup::Create(packet.WinMeta, IsRush(), false, false, 0, false);
  }
  if (packet.WinMeta.Index == index) AddChest(packet.WinMeta, packet.RoomId);
  const bool hasLostPawn = PlayMovesOfRoll(packet, result, canReset);
  if (isChoice && hasMoved && player->PawnHighlightMap.size() == 1) {
    const auto& [value, pawns] = *player->PawnHighlightMap.begin();
    const bool isForCapture = value == game.Board().Rule().KillMoves && !packet.CaptureInfoArray.empty();
    Queue(ActionPawnHighlight::Create(index, pawns, {}, {value},
                                      packet.shouldShowPawnHighlight && ShouldShowPawnHighlight(),
                                      isForCapture ? packet.CaptureInfoArray[0].UserIndex : -1));
  }

  // ---- The dice that are used up
  GameEventSystem::Instance().WriteToBlackboard(std::string(GameEventSystem::DOUBLE), d0 == d1);
  const bool isOneMove = packet.PawnProgressArray.size() == 1 && player->PawnHighlightMap.empty();
  if (packet.IsWasteTurn || isOneMove) Queue(ActionToggleOverLayOnDice::Create(index, packet.IsWasteTurn));
  if (hasMoved && packet.PawnHighlight.empty()) Queue(ActionHideDiceOverLay::Create(index, false, true));
  if (packet.IsWasteTurn || isOneMove) Queue(ActionDelay::Create(kSettle));
  if (isMine) ActionController::Instance().RunActions({powerUps, reRolls});
  if (!hasLostPawn && packet.PawnHighlight.empty() && d0 != d1 && !AskTable().isAutoBot(index) &&
      !packet.isInReRollTimeOut)
    Queue(ActionShowParcheesiNotif::Create(CenterNotifType::SKIP_TURN, index, -1, -1));

  // ---- The turn
  HandTurnOnAfterRoll(packet, canReset);
  if (game.CurrentIndex == -1) {
    QJLogger::Log("GameController: current index -1");
    Telemetry::Count({"debug", 0, "gc_invalid_index"});
  }
  if (packet.isInReRollTimeOut || (!hasMoved && !player->PawnHighlightMap.empty()))
    Queue(ActionStartPlayerTimer::Create(game.CurrentIndex, packet.Timer, packet.isInReRollTimeOut));
  if (packet.HasPlayerWinInfo && !isMine) Queue(ActionShowCrown::Create(packet.WinMeta));
  if (packet.IsWasteTurn && index == game.CurrentIndex)
    HandTurnOn(index, "GameController->ProcessDiceRollAck-4", game.TurnTimer, packet.isInReRollTimeOut);

  const bool isDecided = packet.isInReRollTimeOut || packet.isFromProcessChaal || game.hasPlayerPlayedHisChaal;
  if (!isDecided && MayAutoMove(index, packet.NextIndex, true))
    CheckForAutoMove(index, packet.PawnHighlight, values, packet.IsCreatedBySimulation);
  else
    IsInAutoMoveCheck = false;
  UpdateGameSummary();
  const auto& nudge = packet.reRollNudgeMetaData;
  if (nudge.ShouldShowNudge && !packet.IsCreatedBySimulation)
    Queue(ActionUpdateReRollTimerAndShowNudge::create(nudge.NudgeId, static_cast<float>(nudge.NewReRollTimer / 1000)));
  CheckAndSendBotStuckAt(std::string("on_dice_roll_ack_") + (isMine ? "human" : "bot"));
}
