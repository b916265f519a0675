// Buying for real money, with the platform's store and the servers in small.

#include <gmock/gmock.h>

#include <random>

#include "chests/ChestRewardPopup.h"
#include "config/ConfigurationController.h"
#include "config/JsonConfigurations.h"
#include "engine/Files.h"
#include "lobby/PopupController.h"
#include "startup/SceneController.h"
#include "startup/SessionController.h"
#include "store/NewStoreReward.h"
#include "store/StoreController.h"
#include "store/StorePurchase.h"
#include "support/Login.h"
#include "support/Outside.h"

namespace {

std::string Product(const char* name) { return fmt::format("com.quillorn.pawnmere.{}", name); }

class PurchaseTest : public LoginStage {
 protected:
  PurchaseTest() : device(Prepare(*world)) {
    ConfigurationController::Instance().PreloadConfigurations();
    engine::Scenes::Load("PreLoadingScene", engine::LoadMode::Single);
    Step(2);  // without a network, so that the app doesn't log in by itself
    device.network = engine::Reachability::ReachableViaLocalAreaNetwork;
    Enter();
  }

  static outside::Device& Prepare(engine::World& world) {
    world.AddSystem(std::make_unique<outside::Device>());
    outside::Device& device = engine::The<outside::Device>();
    device.network = engine::Reachability::NotReachable;
    return device;
  }
  void Enter() {
    StorePurchase::Instance();
    StoreController::Instance();
    SessionController::Instance().SetOfflineLoad(false);
    Login();
    for (JsonConfig one : {JsonConfig::Store, JsonConfig::Chests}) JsonConfigurations::Instance().Load(one);
  }
  // The app is killed, and starts again.
  void Restart() {
    PopupController::Instance().HideAllActivePopups();
    StorePurchase::Instance().Reset();
    Users().Reset();
    Frame(2);
    Enter();
  }

  static bool IsGrantShown() {
    const PopupController& popups = PopupController::Instance();
    return popups.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP) || popups.IsActive(POPUPS.NEW_STORE_REWARD_POPUP);
  }
  static void CloseAll() { PopupController::Instance().HideAllActivePopups(); }
  bool AreAllBooked() {
    return Soon([] { return engine::Files::Read("purchases.json").value_or("[]") == "[]"; });
  }
  std::int64_t OnServer(const char* key) {
    auto lock = service->Players().Lock();
    service::Player& player = *service->Players().Find(User().Pid);
    return std::string_view(key) == "coins" ? player.Coins() : player.Number(key);
  }

  outside::Device& device;
};

TEST_F(PurchaseTest, MoneyJoinsTheBalanceAsItIsCollected) {
  const std::int64_t before = User().Coins;
  StorePurchase::Instance().Buy(Product("coins_2"));
  ASSERT_TRUE(Soon(IsGrantShown));
  EXPECT_EQ(OnServer("coins"), before + 18'000);  // with the bonus of the first purchase
  EXPECT_EQ(User().Coins, before);
  Users().FetchPlayerReceipt();
  ASSERT_TRUE(Soon([] { return !Users().IsReceiptFetchInProgress(); }));
  EXPECT_EQ(User().Coins, before);  // the server tells it all, but it is still to be shown
  PopupController::Instance().GetPopup<NewStoreReward>(POPUPS.NEW_STORE_REWARD_POPUP)->OnCollect();
  EXPECT_EQ(User().Coins, before + 18'000);
  EXPECT_FALSE(StoreController::Instance().IsFirstPurchaseCoinCash(Product("coins_2"), "coins"));
}

TEST_F(PurchaseTest, WhoCancelsOrHasNoNetworkPaysNothing) {
  std::vector<std::string> ends;
  StorePurchase& store = StorePurchase::Instance();
  store.PaymentSucsessfull.Add(&store, [&](bool completed, const std::string&, const std::string& product) {
    ends.push_back(fmt::format("{} {}", product, completed));
  });
  device.agrees = false;
  store.Buy(Product("coins_1"));
  Frame(3);
  device.network = engine::Reachability::NotReachable;
  store.Buy(Product("cash_1"));
  Frame(3);
  EXPECT_THAT(ends, testing::ElementsAre(Product("coins_1") + " false", Product("cash_1") + " false"));
  EXPECT_TRUE(service->Heard("/user/purchase").empty());
}

TEST_F(PurchaseTest, APaymentWithoutAnAnswerIsGrantedAtTheNextStartOnce) {
  const std::int64_t before = User().Cash;
  service->Spoil("/user/purchase", {service::Fault::NoAnswer});
  StorePurchase::Instance().Buy(Product("cash_3"));
  ASSERT_TRUE(Soon([] { return PopupController::Instance().IsActive(POPUPS.PAYMENT_FEEDBACK); }));
  Restart();
  ASSERT_TRUE(Soon([this] {
    Step(0.1);
    return IsGrantShown();
  }));
  CloseAll();
  EXPECT_EQ(User().Cash, before + 300);
  Restart();
  EXPECT_TRUE(AreAllBooked());
  EXPECT_EQ(User().Cash, before + 300);
  EXPECT_EQ(OnServer("gems"), before + 300);
}

TEST_F(PurchaseTest, ClientAndServerAgreeAboutEveryCoin) {
  std::minstd_rand chance(7);
  const char* products[] = {"coins_1", "coins_2", "cash_1", "cash_2", "promo_1", "bundle_1", "piggy_3"};
  for (int round = 0; round < 120; ++round) {
    switch (chance() % 6) {
      case 0:
        service->Spoil("/user/purchase", {service::Fault::CutOff});
        [[fallthrough]];
      case 1:
      case 2:
        StorePurchase::Instance().Buy(Product(products[chance() % std::size(products)]));
        break;
      case 3:
        Users().FetchPlayerReceipt();
        break;
      case 4:
        chance() % 4 ? CloseAll() : Restart();
        break;
      case 5:
        if (auto popup = PopupController::Instance().GetPopup<SequentialGrantLayer>(POPUPS.SEQUENTIAL_GRANT_POPUP))
          popup->OnCollectButtonClick();
        break;
    }
    Frame(static_cast<int>(chance() % 20));
  }
  Restart();
  ASSERT_TRUE(AreAllBooked());
  Step(3);
  for (int i = 0; i < 30; ++i) CloseAll(), Frame(5);  // chests come one after another
  EXPECT_EQ(User().Coins, OnServer("coins"));
  EXPECT_EQ(User().Cash, OnServer("gems"));
  EXPECT_EQ(User().Xp, OnServer("xp"));
}

TEST_F(PurchaseTest, ThePackThatIsOfferedCoversWhatIsMissingSeveralTimes) {
  StoreController& store = StoreController::Instance();
  const std::tuple<std::int64_t, const char*, float, const char*> cases[] = {
      {500, "coins", -1, "coins_1"},   {1'000, "coins", -1, "coins_2"}, {1'000'000, "coins", -1, "coins_6"},
      {20'000, "coins", 1, "coins_3"}, {16, "cash", 99, "cash_1"},      {17, "cash", 99, "cash_2"}};
  for (const auto& [amount, currency, multiplier, pack] : cases)
    EXPECT_EQ(store.GeRecommendedPackForOOC(amount, currency, multiplier)->pkg_id, Product(pack)) << amount;
  EXPECT_EQ(store.GeRecommendedPackForOOC(1, "shells", -1), nullptr);
}

TEST_F(PurchaseTest, TheStoreShinesForWhatIsNew) {
  StoreController& store = StoreController::Instance();
  const auto isThere = [&](const std::string& id) {
    return store.CheckToShowItems(store.NewStoreConfigs[id].grantItems);
  };
  ASSERT_TRUE(Soon([&] { return std::ranges::all_of(User().storeItems, isThere); }));  // their looks are downloads
  store.CalculateShowCount(true);
  EXPECT_TRUE(store.ShowStoreHighlight());
  store.SetShowStoreHighlight(false);
  store.CalculateShowCount(true);
  EXPECT_FALSE(store.ShowStoreHighlight());
  User().NewStoreConfigVersion = "99";
  store.CalculateShowCount(false);
  EXPECT_FALSE(store.ShowStoreHighlight());
  User().NewStoreConfigVersion = "100";
  store.CalculateShowCount(true);
  EXPECT_TRUE(store.ShowStoreHighlight());
}

}  // namespace
