// Inviting friends by touch, against the servers in small.

#include "app/AppStage.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/TextInput.h"
#include "lobby/PopupController.h"
#include "player/UserController.h"
#include "social/PromoController.h"
#include "social/ReferralRecords.h"

using engine::Entity;
using engine::Ref;
using service::Fault;

namespace {

class ReferralTest : public AppStage {
 protected:
  static PopupController& Popups() { return PopupController::Instance(); }
  bool Open(const PopupName& popup) {
    if (!LogIn()) return false;
    Step(1);
    Popups().HideAllActivePopups();
    Popups().ShowPopup(popup);
    popup_ = Popups().GetPopup(popup);
    Step(1);
    return Popups().IsActive(popup);
  }
  Ref<Entity> In(const char* path) const { return popup_->Find(path); }
  bool Shows(const char* path) const { return In(path)->IsActiveInScene(); }
  std::string Read(const char* path) const { return In(path)->Get<engine::Label>()->Text(); }
  void Enter(const char* code) {
    In("Content/CodeEntry/Field")->Get<engine::TextInput>()->SetText(code);
    Tap(In("Content/CodeEntry/Enter"));
    Step(1);
  }
  void ExpectHisMoney() {
    Settle();
    auto lock = service->Players().Lock();
    const service::Player& player = *service->Players().Find(TheUser().Pid);
    EXPECT_EQ(TheUser().Coins, player.Coins());
    EXPECT_EQ(TheUser().Cash, player.Number("gems"));
  }

 private:
  Ref<Entity> popup_;
};

TEST_F(ReferralTest, EachFriendPaysCashAndTheLastOfALevelAThingAsWell) {
  ASSERT_TRUE(Open(POPUPS.REFERRAL_NEW_POPUP));
  EXPECT_EQ(Read("Content/Joined/Count"), "2/3");
  const std::int64_t cash = TheUser().Cash;
  for (int claimed = 2; claimed <= 5; ++claimed) {  // one was paid for before
    Popups().ShowPopup(POPUPS.REFERRAL_NEW_POPUP);
    ASSERT_TRUE(InTime([&] { return Shows("Content/Collect"); })) << claimed;
    Step(1);
    Tap(In("Content/Collect"));
    ASSERT_TRUE(InTime([&] { return PromoController::Instance().ReferralData().cash_claimed == claimed; }));
    EXPECT_EQ(TheUser().Cash, cash + 20 * (claimed - 1));
    const bool isThing = claimed >= 3;
    EXPECT_EQ(InTime([] { return Popups().IsActive(POPUPS.NEW_STORE_REWARD_POPUP); }, isThing ? 20 : 2), isThing);
    if (!isThing) continue;
    Popups().HideAllActivePopups();
    Step(1);
  }
  Popups().ShowPopup(POPUPS.REFERRAL_NEW_POPUP);
  Step(1);
  EXPECT_TRUE(Shows("Content/AllDone"));
  EXPECT_FALSE(Shows("Content/Collect"));
  EXPECT_EQ(PromoController::Instance().ReferralData().GetRewardedAssetCount(), 3);
  ExpectHisMoney();
}

TEST_F(ReferralTest, ARefusedOrLostCollectLeavesTheButtonAndPaysOnce) {
  ASSERT_TRUE(Open(POPUPS.REFERRAL_NEW_POPUP));
  const std::int64_t cash = TheUser().Cash;
  service->Spoil("/earn/chips", {Fault::Refusal});
  Tap(In("Content/Collect"));
  Step(2);
  EXPECT_EQ(TheUser().Cash, cash);
  Popups().TryClosingActivePopup();  // which has told him
  Step(1);
  ASSERT_TRUE(In("Content/Collect")->Get<engine::Button>()->IsInteractable());
  service->Spoil("/earn/chips", {Fault::NoAnswer});
  Tap(In("Content/Collect"));
  ASSERT_TRUE(InTime([&] { return TheUser().Cash == cash + 20; }));  // the receipt knows
  EXPECT_EQ(PromoController::Instance().ReferralData().cash_claimed, 2);
  ExpectHisMoney();
}

TEST_F(ReferralTest, AFriendsCodePaysBothOnceAndAWrongOneNobody) {
  std::string owner;
  {
    auto lock = service->Players().Lock();
    service::Player& made = service->Players().Make();
    made.user["promo_code"] = "ZOE900";
    owner = made.Pid();
  }
  ASSERT_TRUE(Open(POPUPS.REFERAL_POPUP));
  EXPECT_EQ(Read("Content/Ticket/Code"), TheUser().promo_code);
  const std::int64_t coins = TheUser().Coins;
  for (const char* wrong : {"NOBODY1", TheUser().promo_code.c_str()}) {
    Enter(wrong);
    EXPECT_EQ(TheUser().Coins, coins);
    Popups().TryClosingActivePopup();
    Step(1);
  }
  ASSERT_TRUE(Shows("Content/CodeEntry"));
  const auto owned = [&] {
    auto lock = service->Players().Lock();
    return service->Players().Find(owner)->Coins();
  };
  const std::int64_t before = owned();
  Enter("zoe900");
  ASSERT_TRUE(InTime([&] { return TheUser().Coins == coins + 2000; }));
  EXPECT_GT(owned(), before);
  EXPECT_FALSE(In("Content/CodeEntry")->IsActive());  // he may enter no other
  ExpectHisMoney();
}

}  // namespace
