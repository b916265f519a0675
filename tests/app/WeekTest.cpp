// Seven days of a player, with the clock moved on: what comes by itself in the lobby, and how soon he sits at a table.

#include <gmock/gmock.h>

#include "app/WeekStage.h"

namespace {

class WeekTest : public WeekStage, public testing::WithParamInterface<bool> {
 protected:
  WeekTest() : WeekStage(GetParam()) {}
};

TEST_P(WeekTest, OnEachDayFewTouchesLeadToATable) {
  constexpr int kFew = 10;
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

class FirstDayTest : public WeekStage {
 protected:
  FirstDayTest() : WeekStage(false) {}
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
