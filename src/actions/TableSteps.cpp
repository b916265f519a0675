#include "actions/TableSteps.h"

#include "actions/AbstractAction.h"
#include "actions/ActionController.h"
#include "actions/AutoPlaySteps.h"
#include "actions/GiftSteps.h"
#include "actions/HighlightSteps.h"
#include "actions/HudSteps.h"
#include "actions/PowerupSteps.h"
#include "actions/PreGameSteps.h"
#include "actions/RushSteps.h"
#include "actions/SeatingSteps.h"
#include "actions/StackSteps.h"
#include "actions/TurnSteps.h"
#include "board/Board.h"
#include "board/BoardQuestions.h"
#include "board/ComponentHolder.h"
#include "board/PawnManager.h"
#include "board/PlayerComponent.h"
#include "board/TableEvents.h"
#include "foundation/Feedback.h"
#include "foundation/Questions.h"
#include "foundation/SoundManager.h"
#include "foundation/Telemetry.h"
#include "lobby/PopupSteps.h"
#include "rules/GameRule.h"
#include "session/GamePlayer.h"
#include "session/TutorialQuestions.h"
#include "startup/SceneController.h"

namespace {

void RunInNextFrame(const ActionPtr& action) { ActionController::Instance().RunActionInNextFrame(action); }

bool IsPrivate() { return AskGame().gameType() == GameType::TYPE_PRIVATE; }

void HidePopupsOverGame() {
  if (SceneController::Instance().IsInGame() && AskGame().hasGame()) RunInNextFrame(ActionHideAllPopup::Create());
}

class InitializeBoard final : public AbstractAction {
 public:
  explicit InitializeBoard(ActionInitializeBoardSource source) : AbstractAction({}), source_(source) {}
  std::string GetName() const override { return "ActionInitializeBoard"; }

  void Start() override {
    if (!With([this](ComponentHolder& game) { SetUp(game); })) Log(" persistantComp null");
    OnComplete();
  }

 private:
  bool IsReconnected() const { return source_ == ActionInitializeBoardSource::RECONNECT_ACK; }

  void SetUp(ComponentHolder& holder) const {
    BoardQuestions& game = AskGame();
    if (game.roomState() != RoomState::REMATCH) HidePopupsOverGame();
    Run(ActionDisableAllPlayers::Create(IsReconnected(), false));
    holder.GetBoard()->InitializeBoard(source_);
    Log(" initalized board " + game.instanceId());
    holder.PawnManager->RemoveAllPawns();
    AtTable().onSetUp();
    if (!game.isOffline() && Ask().ruleType() == RuleType::CLASSIC && AskTutorials().isPowerupTutorialDue())
      RunInNextFrame(ActionShowPowerupHelpPopup::Create());
    Run(ActionShow2v2PreGameStart::Create(!IsPrivate() && game.roomState() != RoomState::UNINITIALIZED, "", false, 0));
    Run(ActionResetPowerUpHighlight::Create());
    Run(ActionStopTileHighlight::Create());

    SeatPlayers(*holder.GetBoard());
    if (game.roomState() == RoomState::ACTIVE) {
      holder.GetBoard()->SetGameInstanceIDText(game.instanceId());
      RunInNextFrame(ActionStartGame::Create(false, false, IsReconnected()));
    } else if (IsPrivate() && game.roomState() != RoomState::REMATCH) {
      ShowPrivateTable();
    }

    const GamePlayer* me = PlayerOf(game.myPid());
    if (me) Run(ActionAutoBot::Create(game.myIndex(), me->AutoPlay));
    Log(me ? " initialize finish" : " player null");
  }

  static void SeatPlayers(const Board& board) {
    for (const GamePlayer* player : AskGame().seatedPlayers()) {
      if (player->Index < 0) continue;
      if (auto seat = board.GetPlayerComponent(player->Index))
        seat->InitializePlayer(player->Index, AskGame().isOffline());
      Run(ActionAddPlayerToGame::Create(player->Pid, player->Index));
    }
    if (!IsRush(Ask().ruleType())) return;
    Run(ActionUpdateAllScores::Create(false, false));
    Run(ActionUpdateAllRanks::Create(false));
  }

  void ShowPrivateTable() const {
    BoardQuestions& game = AskGame();
    const BoardQuestions::PrivateTable table = game.privateTable();
    if (table.amIHost || !game.hasVideoChat() || game.roomState() == RoomState::WAITING_FOR_REMATCH)
      Run(ActionShow2v2PreGameStart::Create(true, table.key, table.amIHost, table.bet));
    else
      RunInNextFrame(ActionShowVideoPreview::Create(false, table.key, table.bet, IsReconnected()));
  }

  ActionInitializeBoardSource source_;
};

class StartGame final : public AbstractAction {
 public:
  StartGame(bool gameStart, bool reconnected)
      : AbstractAction({.isQueueable = false}), gameStart_(gameStart), reconnected_(reconnected) {}
  std::string GetName() const override { return "ActionStartGame"; }

  void Start() override {
    AtTable().onGameShown(gameStart_);
    With([this](ComponentHolder& game) { ShowGame(game); });
  }

 private:
  void ShowGame(const ComponentHolder& holder) const {
    BoardQuestions& game = AskGame();
    const int current = game.currentIndex(), me = game.myIndex();
    if (current == -1) {
      Log(": current index -1");
      Telemetry::Count({.counter = "debug", .kingdom = "start_invalid_index"});
    }
    for (int player = 0; player < 4; ++player) {
      if (!PlayerAt(player))
        Run(ActionPlayerCleanUp::Create(player));
      else if (gameStart_)
        Run(ActionPlayerCleanUpPartial::Create(player));
    }
    holder.GetBoard()->SetGameInstanceIDText(game.instanceId());

    // The queued ones follow in this order.
    Run(ActionEnablePowerup::Create(me));
    Run(ActionSetPlayerTurn::Create(current, "ActionStartGame", reconnected_, true, false));
    Run(ActionStopCountDown::Create());
    Run(ActionUpdateRushTimer::Create(gameStart_));
    Run(ActionStackAllPawn::Create());
    Run(ActionStartPlayerTimer::Create(current, game.turnTimer(), false));
    if (PlayerAt(me)) Run(ActionEnableGift::Create(true));
    Run(ActionSetLastRecievedGift::Create());
    Run(ActionUpdateInGameHud::Create(-1, -1));

    if (gameStart_) SoundManager::Instance().PlaySound(SOUNDS::BASE, SOUNDPOOL::GAME);
    if (!game.isOffline() || game.isComputerMode()) Utils::VibrateDevice();
    HidePopupsOverGame();
  }

  bool gameStart_, reconnected_;
};

}  // namespace

ActionPtr ActionInitializeBoard::Create(ActionInitializeBoardSource source) {
  return std::make_shared<InitializeBoard>(source);
}

ActionPtr ActionStartGame::Create(bool gameStart, bool canReset, bool reconnected) {
  return std::make_shared<StartGame>(gameStart, reconnected);
}
