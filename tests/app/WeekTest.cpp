// Seven days of a player, with the clock moved on: what comes by itself in the lobby, and how soon he sits at a table.

#include <gmock/gmock.h>

#include "app/AppStage.h"
#include "app/Tour.h"
#include "chests/ChestController.h"
#include "chests/ChestSlotsUI.h"
#include "lobby/PopupComponent.h"
#include "lobby/PopupController.h"
#include "player/UserController.h"
#include "session/GameController.h"
#include "tutorials/FamiliarityPopup.h"

namespace {

using engine::Entity;
using engine::Ref;

// Notes the popups as they come. Notices, which let touches through, are none.
class Witness : public engine::Component {
 public:
  std::vector<std::string> TakeAll() { return std::exchange(all_, {}); }

 protected:
  void OnLateFrame() override {
    std::vector<Ref<Entity>> open;
    for (int i = 1; const auto popup = PopupController::Instance().GetPopupInstance(i); ++i)
      if (popup->IsActiveInScene() && !popup->Get<PopupComponent>()->ClickThrough) open.push_back(popup);
    for (const auto& one : open)
      if (std::ranges::find(open_, one) == open_.end()) all_.push_back(one->Name());
    open_ = std::move(open);
  }

 private:
  std::vector<std::string> all_;
  std::vector<Ref<Entity>> open_;
};

class WeekTest : public AppStage, public testing::WithParamInterface<bool> {
 protected:
  explicit WeekTest(bool isNew = GetParam()) : AppStage(isNew) {
    service->Tables().ShortenGames();
    const auto object = Entity::Create("Witness");
    object->Persist();
    witness = object->Add<Witness>();
    tour = object->Add<Tour>();
  }

  static bool IsInLobby() { return SceneController::Instance().IsLobbyLoaded(); }
  static bool IsAtTable() { return GameController::Instance().IsActive(); }
  static Ref<Entity> Question() {  // whether this is his first game
    const auto found = engine::FindObject<FamiliarityPopup>();
    return found && found->entity().IsActiveInScene() ? Ref<Entity>(&found->entity()) : nullptr;
  }

  void ComeTheNextDay() {
    constexpr std::int64_t kDay = 86'400'000;  // ms
    const_cast<engine::WorldOptions&>(world->Options()).utcStart += kDay;
    ASSERT_TRUE(LoadAnew());
  }
  // As soon as he can, by touches.
  void SitDown() {
    const auto way = tour->Start(tour->SitDown(Tour::AllGames().front()));
    ASSERT_TRUE(InTime([&] { return !way.IsRunning(); }, 200));
    ASSERT_TRUE(IsAtTable());
  }
  void Win() {
    for (const auto& player : GameController::Instance().Game()->SeatedPlayers())
      if (player->Pid != TheUser().Pid) service->Tables().Kick(player->Pid);
    ASSERT_TRUE(InTime([] { return PopupController::Instance().IsActive(POPUPS.GAME_RESULT_POPUP); }));
    Step(4);  // he sees what he has won
    GameController::Instance().Disconnect(true, false);
    ASSERT_TRUE(InTime(IsInLobby));
  }
  // Until nothing more comes.
  void ClearLobby() {
    int calm = 0;
    ASSERT_TRUE(InTime([&] { return (calm = tour->ClearWay() ? 0 : calm + 1) > 8; }, 300));
  }
  // Only what the tutorial lights can be touched.
  void OpenFirstChest() {
    PopupController& popups = PopupController::Instance();
    ASSERT_TRUE(InTime([] { return ChestController::Instance().IsFTUEOn(); }));
    ASSERT_TRUE(InTime(
        [&] {
          if (ChestController::IsTaught(ChestController::CHEST_FTUE)) return true;
          if (!popups.IsActive(POPUPS.CHEST_POPUP)) {
            if (!tour->ClearWay()) Tap(&engine::FindObject<ChestSlotsUI>()->Slots().front()->entity());
          } else if (const auto start = popups.GetPopup(POPUPS.CHEST_POPUP)->FindDeep("Start");
                     start->IsActiveInScene()) {
            Tap(start);
          }
          return false;
        },
        200));
  }

  Ref<Witness> witness;
  Ref<Tour> tour;
};

TEST_P(WeekTest, OnEachDayFewTouchesLeadToATable) {
  constexpr int kFew = 14;
  // Nothing is owed to him at first.
  service->Players().isQuiet = !GetParam();
  service->Players().hasQuest = service->Players().hasAchievements = true;
  Begin();
  ASSERT_TRUE(InTime([] { return (IsInLobby() && LoginController::Instance().IsLoggedIn()) || Question(); }));
  service->Players().isQuiet = false;
  if (Question()) {
    Tap(Question()->Find("Play"));
    ASSERT_TRUE(InTime(IsAtTable));
    Win();
    OpenFirstChest();
  }
  for (int day = 1; day <= 7; ++day) {
    SCOPED_TRACE(day);
    witness->TakeAll();
    const int before = tour->Touches();
    ASSERT_NO_FATAL_FAILURE(SitDown());
    EXPECT_LE(tour->Touches() - before, kFew);
    std::vector<std::string> came = witness->TakeAll();
    std::ranges::sort(came);
    EXPECT_EQ(std::ranges::adjacent_find(came), came.end()) << testing::PrintToString(came);
    ASSERT_NO_FATAL_FAILURE(Win());
    ASSERT_NO_FATAL_FAILURE(ClearLobby());
    ASSERT_NO_FATAL_FAILURE(ComeTheNextDay());
  }
}

INSTANTIATE_TEST_SUITE_P(Players, WeekTest, testing::Bool(),
                         [](const auto& isNew) { return isNew.param ? "New" : "OfEverything"; });

class FirstDayTest : public WeekTest {
 protected:
  FirstDayTest() : WeekTest(false) {}
};

TEST_F(FirstDayTest, WhatIsOwedComesInItsOrder) {
  service->Players().isQuiet = false;
  ASSERT_TRUE(LogIn());
  ASSERT_NO_FATAL_FAILURE(ClearLobby());
  const std::vector<std::string> came = witness->TakeAll();
  std::vector<std::string> order{"QuestRewardPopup",    "GenericImagePopUp",  "dailyProgressiveBonusNew",
                                 "LeaguesResultsPopup", "GenericRewardPopup", "GenericImagePopUp2"};
  std::vector<std::string> known;
  std::ranges::copy_if(came, std::back_inserter(known),
                       [&](const std::string& one) { return std::ranges::find(order, one) != order.end(); });
  EXPECT_EQ(known, order) << testing::PrintToString(came);
}

}  // namespace
