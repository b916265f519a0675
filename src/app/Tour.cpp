#include "app/Tour.h"

#include "board/Board.h"
#include "board/Dice.h"
#include "board/Pawn.h"
#include "board/PawnManager.h"
#include "board/PlayerComponent.h"
#include "engagement/Film.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Scenes.h"
#include "engine/Time.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "lobby/PopupController.h"
#include "newgame/OnlineGameStartThemedPopup.h"
#include "newgame/ThemedBucketCard.h"
#include "session/GameController.h"
#include "startup/LoginController.h"
#include "startup/SceneController.h"
#include "startup/UserController.h"

using engine::Entity;
using engine::Ref;

namespace {

constexpr double kPatience = 60, kGamePatience = 900;  // seconds

engine::Vec2 MiddleOf(const Entity& one) {
  return engine::ToScreen(one, {one.HasRect() ? one.WorldRect().Centre() : one.Position().Flat(), one.Position().z});
}

Ref<Entity> Shown(const Ref<Entity>& one) { return one && one->IsActiveInScene() ? one : nullptr; }

Ref<Entity> OnlineButton() { return Shown(engine::FindEntity("Online")); }

// On the card of the board that is offered.
Ref<Entity> OnCard(const char* path) {
  const auto cards =
      PopupController::Instance().GetPopupInstanceByName<OnlineGameStartThemedPopup>(POPUPS.ONLINE_GAME_POPUP_THEMED);
  const Ref<ThemedBucketCard> card = cards ? cards->CentredCard() : nullptr;
  return card ? Shown(card->entity().Find(path)) : nullptr;
}
Ref<Entity> TwoPlayers() { return OnCard("Card/Choices/Two"); }
Ref<Entity> FourPlayers() { return OnCard("Card/Choices/Four"); }
Ref<Entity> StartButton() { return OnCard("Card/Start"); }

// That of the layer in use.
Ref<Entity> LobbyButton() {
  const PopupController::Popup result = PopupController::Instance().GetResultPopup();
  for (const char* path : {"Content/Online/Lobby", "Content/Duel/Ways/Lobby"})
    if (Ref<Entity> found = result ? Shown(result->Find(path)) : nullptr) return found;
  return nullptr;
}

void Tell(const std::string& text) { engine::Log::Info("tour: " + text); }

}  // namespace

std::optional<engine::Vec2> NextTouch(Board& board) {
  const GameController& session = GameController::Instance();
  if (!session.IsMyTurn()) return std::nullopt;
  const auto& pawns = board.pawnManager->GetAllPawns();
  for (const auto& pawn : pawns) {
    if (!pawn->IsHighlighting()) continue;
    for (const char* bubble : {"Choice/Parent/1", "Single/Parent/1"})
      if (auto open = pawn->entity().Find(bubble); open && open->IsActiveInScene()) return MiddleOf(*open);
  }
  for (const auto& pawn : pawns)
    if (pawn->IsHighlighting()) return engine::Camera::Main()->ToScreen(pawn->entity().Position());
  for (const auto& die : board.GetPlayerComponent(session.MyIndex())->Dices())
    if (die->IsRollEnabled()) return MiddleOf(die->entity());
  return std::nullopt;
}

Tour& Tour::Begin() {
  const Ref<Entity> object = Entity::Create("Tour");
  object->Persist();
  Tour& tour = *object->Add<Tour>();
  tour.Start(tour.Walk());
  return tour;
}

void Tour::OnCreate() { engine::Log::OnWrite().Add(this, &Tour::Count); }
void Tour::OnDestroy() { engine::Log::OnWrite().Remove(this, &Tour::Count); }

void Tour::Count(engine::Log::Level level, const std::string&) {
  if (level == engine::Log::Level::Error) ++errors_;
}

engine::Routine Tour::WaitFor(std::string what, std::function<bool()> isThere, double seconds) {
  const double end = engine::Time::Now() + seconds;
  co_await engine::Until([isThere, end] { return isThere() || engine::Time::Now() > end; });
  if (isThere()) co_return Tell(what);
  engine::Log::Error("tour: after " + std::to_string(int(seconds)) + " s still not: " + what);
  engine::World::Current().Quit();
  StopAllRoutines();
}

engine::Routine Tour::Touch(std::string what, engine::Ref<Entity> (*find)()) {
  co_await WaitFor(
      "finds " + what, [find] { return bool(find()); }, kPatience);
  co_await engine::Seconds(1);  // it may still be on its way
  while (const Ref<Film> film = engine::FindObject<Film>()) {  // an ad lies over it
    if (const Ref<Entity> close = Shown(film->entity().Find("SafeArea/Close"))) engine::Touch::Tap(MiddleOf(*close));
    co_await engine::Seconds(0.5);
  }
  if (const Ref<Entity> found = find()) engine::Touch::Tap(MiddleOf(*found));
}

engine::Routine Tour::PlayGame() {
  const GameController& session = GameController::Instance();
  const double end = engine::Time::Now() + kGamePatience;
  while (session.IsActive() && !session.Game()->IsGameOver && engine::Time::Now() < end) {
    const Ref<Board> board = engine::FindObject<Board>();
    if (const auto at = board ? NextTouch(*board) : std::nullopt) engine::Touch::Tap(*at);
    co_await engine::Seconds(0.3);
  }
}

engine::Routine Tour::JoinOnline(engine::Ref<Entity> (*players)()) {
  co_await WaitFor(
      "in the lobby",
      [] { return SceneController::Instance().IsLobbyLoaded() && LoginController::Instance().IsLoggedIn(); },
      kPatience);
  co_await Touch("the button for a game online", OnlineButton);
  co_await Touch("how many play", players);
  co_await Touch("the start", StartButton);
  co_await WaitFor(
      "plays", [] { return GameController::Instance().IsActive(); }, kPatience);
}

engine::Routine Tour::Walk() {
  co_await JoinOnline(TwoPlayers);
  const std::int64_t coins = UserController::GetCurrentUser()->Coins;
  co_await PlayGame();
  co_await WaitFor(
      "sees the result", [] { return PopupController::Instance().IsActive(POPUPS.GAME_RESULT_POPUP); }, kPatience);
  co_await Touch("the way to the lobby", LobbyButton);
  co_await JoinOnline(FourPlayers);
  co_await WaitFor(
      "has other coins", [coins] { return UserController::GetCurrentUser()->Coins != coins; }, kPatience);
  isOver_ = true;
  engine::World::Current().Quit();
}
