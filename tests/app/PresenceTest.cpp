// What the router tells in the lobby: friends who come, and money.

#include "app/AppStage.h"
#include "lobby/LobbyAds.h"
#include "player/UserController.h"
#include "popups/PopupController.h"

using PresenceTest = AppStage;

TEST_F(PresenceTest, AFriendWhoComesIsCountedAndAnnounced) {
  service->Players().isQuiet = false;  // then nobody comes
  DaruCache::SetNotificationEnabled(true);
  ASSERT_TRUE(LogIn());
  const auto countIs = [](int count) {
    return [count] { return TheUser().MyFriends.GetOnlineTotalFriendCount() == count; };
  };
  ASSERT_TRUE(InTime(countIs(1)));
  const auto badge = engine::FindEntity("Friends")->Find("Badge");
  EXPECT_TRUE(InTime([&] { return badge->IsActiveInScene(); }));
  service->Players().isQuiet = false;  // his notice would lie over what others tap
  EXPECT_TRUE(InTime(countIs(2), 200));
  EXPECT_TRUE(InTime([] { return PopupController::Instance().IsActive(POPUPS.INGAME_NOTIFICATION); }));
}

TEST_F(PresenceTest, GrantedMoneyIsBookedAndShownOnce) {
  ASSERT_TRUE(LogIn());
  ASSERT_TRUE(InTime([] { return TheUser().MyFriends.GetOnlineTotalFriendCount() > 0; }));
  const UserModel& user = TheUser();
  const std::int64_t coins = user.Coins;
  const auto tell = [&] {
    auto lock = service->Players().Lock();
    service->Players().news.emplace_back(user.Pid, "chips_update;3;film-1;250;0;");
  };
  {
    auto lock = service->Players().Lock();
    service->Players().Find(user.Pid)->AddCoins(250);
  }
  tell();
  PopupController& popups = PopupController::Instance();
  ASSERT_TRUE(InTime([&] { return popups.IsActive(POPUPS.PAYMENT_FEEDBACK); }));
  EXPECT_EQ(user.Coins, coins + 250);
  popups.HideAllActivePopups();
  tell();
  Step(1);
  EXPECT_TRUE(InTime([&] { return user.Coins == coins + 250; }));
  EXPECT_FALSE(popups.IsActive(POPUPS.PAYMENT_FEEDBACK));
}

TEST_F(PresenceTest, AFilmIsPaidForOnce) {
  ASSERT_TRUE(LogIn());
  ASSERT_TRUE(InTime([] { return TheUser().MyFriends.GetOnlineTotalFriendCount() > 0; }));
  PopupController& popups = PopupController::Instance();
  for (int i = 0; i < 5; ++i, Step(0.3)) popups.HideAllActivePopups();  // offers come one after another
  const std::int64_t coins = TheUser().Coins;
  Tap(engine::FindObject<LobbyAds>()->entity().FindDeep("Video"));
  ASSERT_TRUE(SeeFilm());
  ASSERT_TRUE(InTime([&] { return popups.IsActive(POPUPS.PAYMENT_FEEDBACK); }));
  EXPECT_EQ(TheUser().Coins, coins + TheUser().ads_reward);
}
