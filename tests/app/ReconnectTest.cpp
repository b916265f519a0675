// After a reconnection, and after the server has sent the whole state, the table looks as before.
//
// Everything visible is compared, so a new feature at the table is covered as soon as it is on the screen in one of the
// cases. What may differ is listed below.

#include <regex>

#include "app/AppStage.h"
#include "app/ShortGame.h"
#include "board/DaruBase.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "engine/SpriteView.h"
#include "engine/Toggle.h"
#include "player/UserController.h"
#include "popups/PopupController.h"
#include "protocol/OutgoingMessages.h"
#include "rules/LocalAIManager.h"
#include "rules/LocalRoom.h"
#include "session/GameController.h"

using engine::Entity;

namespace {

// What is seen of each entity, by path. Entities of the same name, such as pawns, share a path.
using Look = std::map<std::string, std::multiset<std::string>>;

// Clocks, effects and hints that end by themselves, and blocks, which otherwise appear with the next roll.
const std::set<std::string> kMayDiffer = {"Ring",  "RushClock", "Time",          "Fill",      "DieGlint",
                                          "Hand",  "SideHand",  "Tip",           "FriendTip", "Piggy",
                                          "Coins", "Confetti",  "ConfettiBurst", "Block"};

void See(const Entity& one, const std::string& parent, Look& look) {
  const std::string path = parent + "/" + one.Name();
  const auto group = one.Get<engine::CanvasGroup>();
  if (!one.IsActive() || (group && group->Alpha() < 0.02f) || kMayDiffer.contains(one.Name())) return;
  if (const auto left = one.Find("Picture/Left"); left && left->IsActive()) return;  // the seat is empty afterwards
  if (TheGame().IsGameOver && one.Name() == "Seats") return;                         // below the result
  for (const auto& part : one.Components()) {
    const auto graphic = dynamic_cast<engine::Graphic*>(part.get());
    const auto control = dynamic_cast<engine::Selectable*>(part.get());
    if (!part->IsEnabled() || (graphic && graphic->Alpha() < 0.02f) || !(graphic || control)) continue;
    const engine::Vec2 at = one.HasRect() ? one.WorldRect().Centre() : one.Position().Flat();
    std::string seen = graphic ? fmt::format("at {:.0f},{:.0f}", at.x, at.y) : control->IsInteractable() ? "on" : "off";
    if (const auto label = dynamic_cast<engine::Label*>(graphic))
      seen += " " + std::regex_replace(label->Text(), std::regex("(is starting|starts in \\d+)$"), "begins soon");
    if (const auto image = dynamic_cast<engine::Image*>(graphic)) seen += " " + image->Shown().Name();
    if (const auto view = dynamic_cast<engine::SpriteView*>(graphic)) {
      if (!view->GetSprite()) continue;
      seen += " " + view->GetSprite().Name();
    }
    look[path].insert(seen);
  }
  for (const auto& child : one.Children()) See(*child, path, look);
}

class ReconnectTest : public AppStage {
 protected:
  ReconnectTest() {
    RunningOptions().frameMicros = 33'333;
    StartNearHome(30);
    tables.StrangerAfter = tables.Countdown = 0.5;
    tables.FriendAfter = 0;
  }

  // With friends at a private table, or with strangers.
  void SitDown(RuleType rule, GameType game, int friends) {
    if (friends == 0) return Session().TryRoomJoin(rule, game, 500);
    Session().CreatePrivateRoom(rule, game, 500, {}, "", false);
    ASSERT_TRUE(InTime([] { return Session().AmISeated(); }));
    Session().SendPacket(GameStartActionPacket(false, friends));
  }
  // Leaves the player one pawn on the board, a cell from home. A partner has already finished.
  void ComeCloseToWinning() {
    const LocalGameState& game = Room().Game();
    const int me = TheGame().MyIndex(), last = game.Board.FinishProgress() - 1;
    game.GetUser(me)->InitPawnPositions({game.Board.ConvertLocalToGlobalPosition(me, last), -1, -1, -1});
    if (game.IsTeamGame()) game.GetUser((me + 2) % 4)->InitPawnPositions({-2, -1, -1, -1});
    Session().SendReinitializeRequest();
    Step(2);
  }

  LocalRoom& Room() const { return *tables.RoomOf(TheUser().Pid); }
  // The others don't play meanwhile, so that the game stands still.
  void Rest(double seconds) {
    for (; seconds > 0; seconds -= 0.25) {
      Step(0.25);
      for (const char* action : {"roll", "move"}) Room().AIManager().Cancel(action);
      tables.Cancel("wish");  // for a rematch
    }
  }

  static std::string Known() {
    const Game& game = TheGame();
    std::string text = fmt::format("state {} rematch {} ", static_cast<int>(game.RoomState), game.CanAskForRematch());
    if (!game.IsActive()) return text;
    text += fmt::format("turn {} win {} ", game.CurrentIndex, game.RoomInfo.WinAmount);
    for (const auto& player : game.SeatedPlayers())
      text += fmt::format("{}dice {} score {} rank {} captures {} choices {}; ", player->DumpInfo(),
                          player->IsInDiceRoll() ? "none" : fmt::format("{}", fmt::join(player->DoubleDiceDealt, ",")),
                          player->Score, player->Rank, player->Captures, player->PawnHighlightMap.size());
    return text;
  }
  std::vector<Look> LookAround() {
    std::vector<Look> looks(4);  // some things move all the time
    for (Look& look : looks) {
      Rest(0.25);
      engine::detail::VisitRoots([&look](Entity& root) { return See(root, "", look), false; });
      look["what the session knows"] = {Known()};
    }
    return looks;
  }
  static std::string Changes(const std::vector<Look>& before, const std::vector<Look>& after) {
    std::set<std::string> paths;
    for (const auto* looks : {&before, &after})
      for (const Look& look : *looks)
        for (const auto& [path, seen] : look) paths.insert(path);
    std::string text;
    for (const std::string& path : paths) {
      const auto seenIn = [&path](const Look& look) {
        const auto found = look.find(path);
        return found == look.end() ? "nothing" : fmt::format("{}", fmt::join(found->second, " | "));
      };
      const auto isSame = [&](const Look& now) {
        return std::ranges::any_of(before, [&](const Look& then) { return seenIn(then) == seenIn(now); });
      };
      if (std::ranges::none_of(after, isSame))
        text += fmt::format("{}: {} -> {}\n", path, seenIn(before.back()), seenIn(after.back()));
    }
    return text;
  }

  service::Tables& tables = service->Tables();
};

}  // namespace

TEST_F(ReconnectTest, TableLooksAsBefore) {
  ASSERT_TRUE(LogIn());
  Step(1);
  const auto countDown = [this] {
    tables.Countdown = 60;
    return InTime([] { return TheGame().IsInCountDown(); });
  };
  const auto isMyTurn = [this] { return InTime([] { return Session().IsMyTurn(); }, 200); };
  const auto roll = [=, this](int first, int second) {
    if (!isMyTurn()) return false;
    Step(1);
    Session().OnDebugDiceSelected(first, second);
    Step(0.5);
    PlayOn();
    Step(2);
    return true;
  };
  const auto move = [this] {
    const int before = Room().Game().PawnMoveNo;
    return InTime([&] { return PlayOn() || Room().Game().PawnMoveNo > before; });
  };
  const auto win = [=, this] {
    if (!isMyTurn()) return false;
    ComeCloseToWinning();
    return roll(1, 2) && move();
  };
  const auto loseOpponent = [=, this] {
    if (!isMyTurn()) return false;
    tables.Kick(std::string(TheGame().GetPlayerByIndex((TheGame().MyIndex() + 1) % 4)->Pid));
    return true;
  };

  struct Case {
    const char* name;
    RuleType rule;
    GameType game;
    int friends;
    std::function<bool()> moment;
  };
  for (const Case& one :
       {Case{"a full table counts down", RuleType::PARCHEESI, GameType::TYPE_4p, 0, countDown},
        {"the player chooses a pawn", RuleType::PARCHEESI, GameType::TYPE_1v1, 0, [=] { return roll(3, 5); }},
        {"one of three friends has used a die", RuleType::PARCHISI_RUSH, GameType::TYPE_4p, 2,
         [=] { return roll(3, 4) && move(); }},
        {"somebody has left", RuleType::PARCHISI_SPANISH, GameType::TYPE_4p, 0, loseOpponent},
        {"a team has won", RuleType::PARCHEESI, GameType::TYPE_2v2, 0, win},
        {"the winner sees the result while others play on, after one has left", RuleType::PARCHEESI, GameType::TYPE_4p,
         0, [=] { return loseOpponent() && win(); }},
        {"the player has won against a friend", RuleType::PARCHEESI, GameType::TYPE_1v1, 1, win}}) {
    SCOPED_TRACE(one.name);
    tables.Countdown = 0.5;
    SitDown(one.rule, one.game, one.friends);
    ASSERT_TRUE(one.moment()) << Known();
    Rest(5);
    const std::vector<Look> before = LookAround();
    const int connections = tables.Connections();
    tables.CloseAll();
    ASSERT_TRUE(InTime([&] { return tables.Connections() > connections && !Session().IsReconnecting(); }));
    Rest(2);
    EXPECT_EQ(Changes(before, LookAround()), "") << "after a reconnection";
    if (!PopupController::Instance().IsAnyPopupActive()) {  // a result soon leads to the next game
      Session().SendReinitializeRequest();
      Rest(2);
      EXPECT_EQ(Changes(before, LookAround()), "") << "after the whole state";
    }
    Session().Disconnect(true, false);
    ASSERT_TRUE(InTime([] { return SceneController::Instance().IsLobbyLoaded(); }));
    Step(5);
    PopupController::Instance().HideAllActivePopups();
    Step(1);
  }
}

TEST_F(ReconnectTest, WinnerSeesResultIfAnswerToLastMoveWasLost) {
  ASSERT_TRUE(LogIn());
  Step(1);
  SitDown(RuleType::PARCHEESI, GameType::TYPE_4p, 0);
  ASSERT_TRUE(InTime([] { return Session().IsMyTurn(); }, 200));
  ComeCloseToWinning();
  Session().OnDebugDiceSelected(1, 2);
  Step(0.5);
  PlayOn();
  Step(2);
  tables.AnswersToLose = 1000;
  ASSERT_TRUE(InTime([this] { return PlayOn() || !Room().Game().RankVector.empty(); }));
  tables.AnswersToLose = 0;
  tables.CloseAll();
  EXPECT_TRUE(InTime([] { return PopupController::Instance().IsActive(POPUPS.GAME_RESULT_POPUP); }, 20));
  EXPECT_TRUE(TheGame().IsActive());  // the others play on
}
