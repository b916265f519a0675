#include "app/Tour.h"

#include "board/Board.h"
#include "board/Dice.h"
#include "board/Pawn.h"
#include "board/PawnManager.h"
#include "board/PlayerComponent.h"
#include "engagement/Film.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/Scenes.h"
#include "engine/Time.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "lobby/PopupComponent.h"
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

engine::Vec2 MiddleOf(const Entity& one) {
  return engine::ToScreen(one, {one.HasRect() ? one.WorldRect().Centre() : one.Position().Flat(), one.Position().z});
}

Ref<Entity> Shown(const Ref<Entity>& one) { return one && one->IsActiveInScene() ? one : nullptr; }

Ref<Entity> OnlineButton() {
  return SceneController::Instance().IsInLobby() ? Shown(engine::FindEntity("Online")) : nullptr;
}

// On the card of the board that is offered.
Ref<Entity> OnCard(const char* path) {
  const auto cards =
      PopupController::Instance().GetPopupInstanceByName<OnlineGameStartThemedPopup>(POPUPS.ONLINE_GAME_POPUP_THEMED);
  const Ref<ThemedBucketCard> card = cards ? cards->CentredCard() : nullptr;
  return card ? Shown(card->entity().Find(path)) : nullptr;
}
// The number of players, unless it is chosen already.
Ref<Entity> Choice(const char* path) {
  const Ref<Entity> choice = OnCard(path);
  return choice && !choice->Find("On")->IsActiveInScene() ? choice : nullptr;
}
Ref<Entity> TwoPlayers() { return Choice("Card/Choices/Two"); }
Ref<Entity> FourPlayers() { return Choice("Card/Choices/Four"); }
Ref<Entity> StartButton() { return OnCard("Card/Start"); }

// That of the layer in use.
Ref<Entity> LobbyButton() {
  const PopupController::Popup result = PopupController::Instance().GetResultPopup();
  for (const char* path : {"Content/Online/Lobby", "Content/Duel/Ways/Lobby"})
    if (Ref<Entity> found = result ? Shown(result->Find(path)) : nullptr) return found;
  return nullptr;
}

// His own popups, which may not show yet what he wants of them.
bool IsOnHisWay(const PopupComponent& popup) {
  const PopupController& popups = PopupController::Instance();
  return std::ranges::any_of(std::initializer_list<int>{POPUPS.ONLINE_GAME_POPUP_THEMED, POPUPS.GAME_RESULT_POPUP},
                             [&](int name) { return popups.GetPopupInstanceByName(name) == &popup.entity(); });
}

void Tell(const std::string& text) { engine::Log::Info("tour: " + text); }

}  // namespace

std::optional<engine::Vec2> NextTouch(Board& board) {
  constexpr engine::Vec3 kAboveFoot{0, 0.2f, 0};
  const GameController& session = GameController::Instance();
  if (!session.IsMyTurn()) return std::nullopt;
  const auto& pawns = board.pawnManager->GetAllPawns();
  for (const auto& pawn : pawns) {
    if (!pawn->IsHighlighting()) continue;
    for (const char* bubble : {"Choice/Parent/1", "Single/Parent/1"})
      if (auto open = pawn->entity().Find(bubble); open && open->IsActiveInScene()) return MiddleOf(*open);
  }
  for (const auto& pawn : pawns)
    if (pawn->IsHighlighting()) return engine::Camera::Main()->ToScreen(pawn->entity().Position() + kAboveFoot);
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

// What comes by itself goes as any player would try to get rid of it: by its close button, by the back key, by whatever
// it offers.
bool Tour::ClearWay() {
  if (const Ref<Film> film = engine::FindObject<Film>()) {
    if (const Ref<Entity> close = Shown(film->entity().Find("SafeArea/Close"))) engine::Touch::Tap(MiddleOf(*close));
    return true;
  }
  const Ref<PopupComponent> popup = PopupController::Instance().GetActivePopupComponent();
  if (!popup || IsOnHisWay(*popup)) return false;
  if (std::exchange(inTheWay_, popup) != popup) {
    Tell("closes " + popup->entity().Name());
    tries_ = 0;
  }
  std::vector<Ref<engine::Button>> ways = popup->entity().AllInChildren<engine::Button>();
  std::erase_if(ways, [&](auto& one) { return one == popup->CloseButton || !Shown(&one->entity()); });
  ways.insert(ways.begin(), nullptr);  // the key
  if (popup->CloseButton && Shown(&popup->CloseButton->entity())) ways.insert(ways.begin(), popup->CloseButton);
  if (const Ref<engine::Button>& way = ways[tries_++ % ways.size()])
    engine::Touch::Tap(MiddleOf(way->entity()));
  else
    engine::Input::Push({.kind = engine::InputEvent::Kind::Back});
  return true;
}

engine::Routine Tour::GetTo(std::string place, std::function<bool()> isThere, Way way) {
  constexpr double kPatience = 90, kBetweenTouches = 1;  // seconds
  for (const double end = engine::Time::Now() + kPatience; !isThere();) {
    if (engine::Time::Now() > end) {
      engine::Log::Error("tour: still not " + place);
      engine::World::Current().Quit();
      StopAllRoutines();
    }
    Ref<Entity> wanted;
    for (auto find = way.begin(); find != way.end() && !wanted; ++find) wanted = (*find)();
    if (!ClearWay() && wanted) engine::Touch::Tap(MiddleOf(*wanted));
    co_await engine::Seconds(kBetweenTouches);
  }
  Tell(place);
}

engine::Routine Tour::SitDown(Way players) {
  const GameController& session = GameController::Instance();
  players.insert(players.end(), {StartButton, OnlineButton});
  co_await GetTo(
      "at a table", [&session] { return session.IsActive(); }, players);
}

engine::Routine Tour::PlayToTheEnd() {
  constexpr double kLongestGame = 900, kBetweenTouches = 0.3;  // seconds
  const GameController& session = GameController::Instance();
  const double end = engine::Time::Now() + kLongestGame;
  while (session.IsActive() && !session.Game()->IsGameOver && engine::Time::Now() < end) {
    const Ref<Board> board = engine::FindObject<Board>();
    if (const auto at = board && !ClearWay() ? NextTouch(*board) : std::nullopt) engine::Touch::Tap(*at);
    co_await engine::Seconds(kBetweenTouches);
  }
}

engine::Routine Tour::Walk() {
  const auto isInLobby = [] { return SceneController::Instance().IsLobbyLoaded(); };
  co_await GetTo("logged in", [=] { return isInLobby() && LoginController::Instance().IsLoggedIn(); });
  const std::int64_t coins = UserController::GetCurrentUser()->Coins;
  co_await SitDown({TwoPlayers});
  co_await PlayToTheEnd();
  co_await GetTo("at the result", [] { return PopupController::Instance().IsActive(POPUPS.GAME_RESULT_POPUP); });
  co_await GetTo("back in the lobby", isInLobby, {LobbyButton});
  co_await GetTo("paid", [coins] { return UserController::GetCurrentUser()->Coins != coins; });
  co_await SitDown({FourPlayers});
  isOver_ = true;
  engine::World::Current().Quit();
}
