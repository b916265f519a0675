// What the board and the session ask each other.

#include "app/GameAnswers.h"

#include "actions/ActionController.h"
#include "board/Blockades.h"
#include "board/Board.h"
#include "board/BoardQuestions.h"
#include "board/ComponentHolder.h"
#include "board/Pawn.h"
#include "board/PawnManager.h"
#include "board/PlayerComponent.h"
#include "board/TableEvents.h"
#include "engine/Scenes.h"
#include "foundation/Questions.h"
#include "lobby/LobbySteps.h"
#include "lobby/PopupSteps.h"
#include "protocol/OutgoingMessages.h"
#include "protocol/RouterController.h"
#include "protocol/SessionQuestions.h"
#include "rules/LocalGameServer.h"
#include "session/CollectionGameController.h"
#include "session/FeatureQuestions.h"
#include "session/GameController.h"
#include "session/HackController.h"
#include "session/ResultPopup.h"
#include "session/TableQuestions.h"
#include "session/TimeTrackerController.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"

namespace {

GameController& Session() { return GameController::Instance(); }
Game* Model() { return Session().Game(); }

// What a member of the running game holds; its default without a game.
template <class T>
std::function<T()> OfGame(T Game::*member) {
  return [member] { return Model() ? Model()->*member : T(); };
}
template <class T>
std::function<T()> OfUser(T other, std::int64_t UserModel::*member) {
  return [other, member] {
    const UserModel* user = UserController::GetCurrentUser();
    return user ? static_cast<T>(user->*member) : other;
  };
}

void AnswerForRules() {
  Questions& ask = Ask();
  ask.ruleType = [] { return Session().RuleType(); };
  ask.roomNumber = [] { return Session().GetEncodedRoomId(); };
  ask.pawnPosition = [](int seat, int pawnId) -> std::optional<int> {
    const GamePlayer* player = Model() ? Model()->GetPlayerByIndex(seat) : nullptr;
    if (!player) return std::nullopt;
    return player->GetCellIndex(pawnId);
  };

  SessionQuestions& session = AskSession();
  session.offlineServer = [] { return &LocalGameServer::Instance(); };
  session.currentLiveServerAddress = [](int count) { return Session().GetCurrentLiveServerAddress(count); };
  session.liveServerAddress = [](int) { return Session().GetLiveServerAddress(); };
  session.hasWssAddress = [] { return Session().HasWssAddress(); };
  session.isGameInitialized = [] { return Model() && Model()->IsInitialized(); };
  session.hideLobbySpinner = [] { ActionController::Instance().RunAction(ActionHideLobbySpinner::Create()); };
  session.isGameScene = [] { return SceneController::Instance().IsInGame(); };
  session.onNetworkTypeChange = [] { Session().OnNetworkTypeChange(); };
  session.incrementWsErrorForStats = [] { Session().IncrementWsErrorForStats(); };
}

std::string Pid() {
  const UserModel* user = UserController::GetCurrentUser();
  return user ? user->Pid : "";
}

void AnswerForRouter() {
  RouterQuestions& ask = AskRouter();
  ask.pid = Pid;
  ask.onKick = [] {
    if (Model())
      Session().RouterForceKick();
    else
      ActionController::Instance().RunAction(ActionShowDisconnectPopup::Create());
  };
  AskFeatures().isRouterConnected = [] { return RouterController::Instance().IsConnected(); };
}

void AnswerOfGame(BoardQuestions& ask) {
  ask.hasGame = [] { return Model() != nullptr; };
  ask.gameType = [] { return Session().GameType(); };
  ask.roomState = OfGame(&Game::RoomState);
  ask.isOffline = [] { return Session().IsOffline(); };
  ask.isComputerMode = [] { return Session().IsComputerMode(); };
  ask.instanceId = OfGame(&Game::InstanceId);
  ask.roomId = OfGame(&Game::RoomId);
  ask.isTeamGame = [] { return Model() && Model()->IsTeamGame(); };
  ask.boardId = [] { return Model() ? Model()->boardId : "default"; };
  ask.safeLocations = OfGame(&Game::SafeLocations);
  ask.seatedPlayers = [] {
    std::vector<const GamePlayer*> players;
    if (Model())
      for (const auto& one : Model()->SeatedPlayers()) players.push_back(one.get());
    return players;
  };
  ask.isInTeam = [](const std::string& teamId, const std::string& pid) {
    const GamePlayer* player = Model() ? Model()->GetPlayerById(pid) : nullptr;
    return player && player->TeamId == teamId;
  };
  ask.teamName = [](const std::string& teamId) -> std::optional<std::string> {
    if (!Model()) return std::nullopt;
    auto found = Model()->TeamMap.find(teamId);
    if (found == Model()->TeamMap.end()) return std::nullopt;
    return found->second.TeamName();
  };
  ask.currentIndex = [] { return Model() ? Model()->CurrentIndex : -1; };
  ask.nextIndex = [] { return Model() ? Model()->NextIndex : -1; };
  ask.turnTimer = OfGame(&Game::TurnTimer);
  ask.timeLeft = [] { return Model() ? Model()->GetSecondsRemaining() * 1000 : 0; };
  ask.table = [] {
    static const BoardGeometry none;
    return Model() ? Model()->GetTable() : Table{none};
  };
  ask.isGameOver = OfGame(&Game::IsGameOver);
  ask.hasJustEndedWithLeave = [] { return Session().GameJustEndedWithLeave(); };
  ask.hasDiceReRollTimerExpired = OfGame(&Game::hasDiceReRollTimerExpired);
  ask.winRewards = [] {
    std::map<int, std::int64_t> rewards;
    if (Model()) rewards.insert(Model()->WinRewards.begin(), Model()->WinRewards.end());
    return rewards;
  };
  ask.privateTable = [] {
    if (!Model()) return BoardQuestions::PrivateTable();
    return BoardQuestions::PrivateTable{Model()->PrivateKey, Model()->AmIHost(), Model()->BetAmount};
  };
  ask.hasVideoChat = OfGame(&Game::IsVideoAudioEnabledGame);
  ask.autoPlayShownCount = OfGame(&Game::autoPlayShownCount);
  ask.incrementAutoPlayShownCount = [] {
    if (Model()) ++Model()->autoPlayShownCount;
  };
  ask.doPawnPositionShiftForStack = [] { return Session().DoPawnPositionShiftForStack; };
  ask.isReconnecting = [] { return Session().IsReconnecting(); };
}

void AnswerOfPlayer(BoardQuestions& ask) {
  ask.myIndex = [] { return Session().MyIndex(); };
  ask.myPid = Pid;
  ask.me = [] { return Model() ? Model()->Me() : nullptr; };
  ask.indexShift = [] { return Session().ShiftIndex(); };
  ask.chosenColor = [] { return Session().GetColorOfPlayer(-1, false); };
  ask.level = [] {
    const UserModel* user = UserController::GetCurrentUser();
    return user ? user->Level() : 0;
  };
  ask.gamesPlayed = OfUser(0, &UserModel::GamesPLayed);
  ask.gamesPlayedParcheesi = OfUser(0, &UserModel::GamesPlayedParcheesi);
  ask.hasNameInGold = [](const GamePlayer& player) { return player.nameInGold; };
}

void TakeOrders(BoardQuestions& ask) {
  ask.doDiceRoll = [](const BoardQuestions::DiceRoll& roll) {
    Session().DoDiceRoll(roll.index, {.PowerupId = roll.powerUpId,
                                      .IsReRoll = roll.isReRoll,
                                      .IsReRollActive = roll.isReRollActive,
                                      .CanRollDice = roll.canRollDice,
                                      .HasReRollTimedOut = roll.hasReRollTimedOut,
                                      .SimulateClientOnly = roll.simulateClientOnly});
  };
  ask.onPawnClicked = [](const BoardQuestions::PawnMove& move) {
    Session().OnPawnClicked(move.playerIndex, move.pawnId, move.diceValue, move.isComposite);
  };
  ask.onPlayerTimerEnd = [](int index) {
    GameEventSystem::Instance().TriggerEvent(GameEvents::PLAYER_TIMER_END, index);
  };
  ask.sendAutoPlayOff = [] { Session().SendAutoPlayOffRequest(); };
  ask.waitForAutoPlay = [] { Session().waitingForAutoBotPacket = true; };
  ask.showToolTipForClickOnPawn = [](int player, int pawn) { Session().ShowToolTipForClickOnPawn(player, pawn); };
  ask.leaveGame = [](bool goToLobby) { Session().Disconnect(goToLobby, true); };
  ask.quitGame = [] {
    Session().QuittingGame(true);
    Session().Disconnect(true, false);
  };
  ask.replaceWithBot = [](bool replace) { Session().SendReplaceWithBotPacket(replace); };
  ask.trackRematch = [](auto) { TimeTrackerController::Instance().AddIntermediates(TrackingEvent::REMATCH_RAISE); };
}

void AnswerAboutMoves(BoardQuestions& ask) {
  ask.setPawnPositionShift = [](bool shift) { Session().DoPawnPositionShiftForStack = shift; };
  ask.teamMate = [](int player) { return Session().GetTeamMateID(player); };
  ask.isInAutoMoveCheck = [] { return Session().IsInAutoMoveCheck; };
  ask.isAutoMoved = [] { return Session().IsAutoMoved; };
  ask.finishedPlayers = [] {
    std::vector<int> players;
    if (Model())
      for (const PlayerEndMeta& one : Model()->GameEndRewardsMeta) players.push_back(one.Index);
    return players;
  };
  ask.pawnXp = [] { return Model() ? Model()->RoomInfo.PawnXp : 0; };
  ask.earnXp = [](std::int64_t xp) {
    UserModel* user = UserController::GetCurrentUser();
    return user ? user->Xp += xp : xp;
  };
  ask.collect = [](const auto& moves) { CollectionGameController::Instance().CheckAndRemoveCollectable(moves); };
  ask.collection = [] { return CollectionGameController::Instance().Model(); };
  ask.setCompositeMovePawn = [](int player, int pawn) {
    if (Model()) Model()->CompositeMovePawn = {&Session(), [=] { AskTable().continueCompositeMove(player, pawn); }};
  };
  ask.shouldShowPawnHighlight = [] { return Session().ShouldShowPawnHighlight(); };
  ask.isPawnScreenHintsEnabled = [](bool only) { return Session().IsPawnScreenHintsEnabled(only); };
  ask.isRestingScreenHintsEnabled = [](bool only) { return Session().IsRestingScreenHintsEnabled(only); };
  ask.canShowPowerupHighlight = [] { return Session().CanShowPowerupHighlight(); };
  ask.isReRollEnabled = [] { return Session().IsReRollEnabled; };
  ask.powerupHelp = [] { return HackController::GetPowerupHelpQuery(); };
  ask.markCell = [](const CellIdentifier& cell) { Session().HighlightingCells.push_back(cell); };
  ask.takeMarkedCells = [] { return std::exchange(Session().HighlightingCells, {}); };
  ask.setAutoMoved = [] {
    Session().IsAutoMoved = true;
    Session().IsInAutoMoveCheck = false;
  };
  ask.endAutoMoveCheck = [] { Session().IsInAutoMoveCheck = false; };
  ask.onAutoMoveNotice = [] { Session().AutoMoveNotifCalledThisTurn = true; };
  ask.onAutoMoveOver = [] { Session().isPerformingAutoMoveOnPawnAck = false; };
}

// ---- What the session asks of the table on the screen

const ComponentHolder* Scene() {
  const engine::Scene& scene = engine::Scenes::Active();
  return scene.name == SceneController::GAME_SCENE_NAME ? engine::The<SceneHolders>().game(scene).Get() : nullptr;
}

engine::Ref<Pawn> PawnOf(int playerIndex, int pawnId) {
  const ComponentHolder* scene = Scene();
  return scene && scene->PawnManager && pawnId >= 0 ? scene->PawnManager->GetPawnById(playerIndex, pawnId) : nullptr;
}

template <class F>
void WithSeat(int playerIndex, F function) {
  const ComponentHolder* scene = Scene();
  if (engine::Ref<PlayerComponent> seat = scene ? scene->GetBoard()->GetPlayerComponent(playerIndex) : nullptr)
    function(*seat);
}

void AnswerOfTable(TableQuestions& ask) {
  ask.pawnCell = [](int player, int pawn) {
    const engine::Ref<Pawn> view = PawnOf(player, pawn);
    return view ? view->GetLocalCellIndex() : -1;
  };
  ask.blockers = [](int cell) {
    const ComponentHolder* scene = Scene();
    if (!scene || !scene->PawnManager) return std::vector<int>();
    const auto blocked = scene->PawnManager->GetCellsBlockedIndex();
    auto found = blocked.find(cell);
    return found == blocked.end() ? std::vector<int>() : found->second;
  };
  ask.hasCompositeMove = [](int player, int pawn) {
    const engine::Ref<Pawn> view = PawnOf(player, pawn);
    return view && view->isCompositeMoveRemaining();
  };
  ask.continueCompositeMove = [](int player, int pawn) {
    if (engine::Ref<Pawn> view = PawnOf(player, pawn)) view->MovePawnOnPawnMoveAck();
  };
  ask.refreshBlockades = [] {
    const ComponentHolder* scene = Scene();
    if (!scene) return;
    if (const auto& hint = scene->GetBoard()->BlockadeHitComponent)
      hint->CheckAndReinitializeBlockadeObjectInPlaces(AskGame().seatedPlayers());
  };
  ask.toggleBlockades = [](bool show) {
    const ComponentHolder* scene = Scene();
    if (!scene) return;
    if (const auto& hint = scene->GetBoard()->BlockadeHitComponent) hint->ToggleBlockadeShow(show);
  };
  ask.isAutoBot = [](int player) {
    bool isOn = false;
    WithSeat(player, [&](PlayerComponent& seat) { isOn = seat.IsAutoBotOn(); });
    return isOn;
  };
  ask.disableDiceOverlay = [](int player) {
    WithSeat(player, [](PlayerComponent& seat) { seat.DisableDiceOverlay(true); });
  };
  ask.resetReRollButton = [](int player) {
    WithSeat(player, [](PlayerComponent& seat) { seat.SetReRollButtonColourState(false); });
  };
  ask.showRematchState = [](bool isAsked, const std::string& pid) {
    for (int popup : {POPUPS.GAME_RESULT_POPUP, POPUPS.GAME_RESULT_POPUP_V1})
      if (auto result = PopupController::Instance().GetPopupInstanceByName<ResultPopup>(popup))
        result->UpdateStateForRematchRequest(isAsked, pid);
  };
  ask.resetPowerUps = [] {
    if (const ComponentHolder* scene = Scene()) scene->GetBoard()->ResetPowerUpForAllPlayer();
  };
}

}  // namespace

void AnswerForGame() {
  AnswerForRules();
  AnswerForRouter();
  BoardQuestions& ask = AskGame();
  AnswerOfGame(ask);
  AnswerOfPlayer(ask);
  TakeOrders(ask);
  AnswerAboutMoves(ask);
  AnswerOfTable(AskTable());
  GameEventSystem::Instance().RegisterForEvent(GameEvents::DICE_ROLL_ACK_RCVD, &GameEventSystem::Instance(),
                                               [](const GameEventSystem::Data&) { AtTable().onDiceRollAck(); });
}
