#include <gmock/gmock.h>

#include "ContentStage.h"
#include "chests/InventoryController.h"
#include "config/AssetController.h"
#include "engine/Bundle.h"
#include "engine/Files.h"
#include "startup/UserController.h"

using namespace testing;
using enum DownloadPriority;

namespace {

class AssetControllerTest : public ContentStage {
 protected:
  AssetControllerTest() {
    UserController::Instance().SetCurrentUser(std::make_unique<UserModel>());
    Assets().OnAssetBundleLoaded.Add(
        &Assets(), [this](const std::string& type, const std::string& name) { came.push_back(type + " " + name); });
  }

  static AssetController& Assets() { return AssetController::Instance(); }
  static AssetBundleManager& Bundles() { return AssetBundleManager::Instance(); }
  static std::string Text(const std::string& bundleName) {
    const auto bundle = Assets().GetAssetBundle(bundleName);
    return bundle ? bundle->Load<std::string>("text").value_or("") : "none";
  }
  static std::string Holding(const std::string& text) { return engine::Bundle::Write({{"text.txt", text}}); }
  static AssetBundleParams Gift(std::uint32_t version) { return {"GiftKite", version, "gift"}; }
  void NextRun() {
    Bundles().Reset();
    Downloads().Reset();
    Frame();
  }

  std::vector<std::string> came;
};

TEST_F(AssetControllerTest, WhatComesWithTheAppIsThereAtOnceOrInTheNextFrame) {
  const AssetBundleParams wood{"DiceWood", 0, "dice"}, honey{"dicehoney", 0, "dice"}, rose{"dicerose", 0, "dice"};
  EXPECT_TRUE(Bundles().getAssetBundle(wood, SYNC));
  EXPECT_FALSE(Bundles().getAssetBundle(honey, SUPPORT));
  EXPECT_FALSE(Bundles().getAssetBundle(rose, SUPPORT, true));  // there is nothing to fetch
  EXPECT_FALSE(Bundles().getAssetBundle({"nothing", 0, "dice"}, SYNC) || Bundles().getAssetBundle({}, SYNC));
  Bundles().getAssetBundle({"diceice", 0, "dice"}, SUPPORT);
  Bundles().removeAssetBundle("diceice");
  Frame(2);
  EXPECT_THAT(came, ElementsAre("dice DiceWood", "dice dicehoney"));
  EXPECT_TRUE(Assets().AreAssetBundlesPresent({"DiceWood", "dicehoney"}));
  EXPECT_FALSE(Assets().AreAssetBundlesPresent({"DiceWood", "dicerose"}));
  EXPECT_TRUE(Downloads().IsIdle());
}

TEST_F(AssetControllerTest, ANewerVersionTakesThePlaceOfAnOlderOneOnceItIsWhole) {
  Serve("gift/1/giftkite", Holding("old"));
  Serve("gift/2/giftkite", Holding("cut").substr(0, 90));
  Serve("gift/3/giftkite", Holding("new"));
  Bundles().getAssetBundle(Gift(1), PREVIEW);
  ASSERT_TRUE(Until([&] { return came.size() == 1; }));
  Downloads().UpdateDownloadLimit(3);
  EXPECT_TRUE(Bundles().getAssetBundle(Gift(2), PREVIEW));  // the old one
  ASSERT_TRUE(Until([&] { return Downloads().IsIdle(); }));
  EXPECT_EQ(Text("GiftKite"), "old");
  Bundles().getAssetBundle(Gift(3), PREVIEW);
  ASSERT_TRUE(Until([&] { return came.size() == 2; }));
  EXPECT_EQ(Text("GiftKite"), "new");
  Bundles().getAssetBundle(Gift(1), PREVIEW);
  EXPECT_TRUE(Downloads().IsIdle());

  NextRun();
  Configurations().SetServerOverride("http://127.0.0.1:1");
  EXPECT_FALSE(Assets().GetAssetBundle("GiftKite"));
  Bundles().getAssetBundle(Gift(3), PREVIEW);
  ASSERT_TRUE(Until([&] { return came.size() == 3; }));
  EXPECT_EQ(Text("GiftKite"), "new");
}

TEST_F(AssetControllerTest, WhatIsInUseComesBeforeTheCatalogue) {
  InventoryController::Instance().CurrentInventoryAsset = {.dice = "5", .frame = "3", .board = "default"};
  Assets().CheckAndDownloadInventoryAssets();
  const std::size_t emojis = Configurations().EmojiConfiguration().EmojiList.size();
  Step(2);
  ASSERT_GT(came.size(), emojis + 4);
  EXPECT_THAT(std::vector(came.begin() + emojis, came.begin() + emojis + 4),
              ElementsAre("dice diceroyal", "diceObj dicecube", "frame framecandy", "dice diceclassic"));
  EXPECT_EQ(std::set(came.begin(), came.end()).size(), came.size());
  EXPECT_TRUE(Downloads().IsIdle());
}

TEST_F(AssetControllerTest, ARenewedCatalogueBringsItsItems) {
  Serve("configuration/giftconfiguration/9/giftconfiguration",
        engine::Bundle::Write({{"GiftConfiguration.json",
                                R"({"Gifts":[{"GiftId":"kite","GiftAssetName":"GiftKite","GiftAssetVerion":1}]})"}}));
  Serve("gift/1/giftkite", Holding("kite"));
  Configurations().CheckAndDownloadConfiguration(ConfigType::GIFTCONFIG, "9");
  ASSERT_TRUE(Until([&] { return !came.empty(); }));
  EXPECT_EQ(Text("GiftKite"), "kite");
}

TEST_F(AssetControllerTest, WaitingForABundleEnds) {
  auto rose = Assets().GetAssetBundleAsync("dicerose"), none = Assets().GetAssetBundleAsync("none");
  Bundles().getAssetBundle({"dicerose", 0, "dice"}, SUPPORT);
  Step(20.9);
  EXPECT_TRUE(rose.IsDone() && rose.Take());
  EXPECT_FALSE(none.IsDone());
  Step(0.3);
  EXPECT_TRUE(none.IsDone() && !none.Take());
}

}  // namespace
