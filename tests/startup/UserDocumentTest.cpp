#include "foundation/Clock.h"
#include "startup/UserDocument.h"
#include "startup/UserReplies.h"
#include "support/Documents.h"
#include "support/Stage.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

constexpr std::int64_t kHour = 3600 * 1000;  // ms

// As the user API reads a payload.
template <class T>
T Read(std::string_view text) {
  T made;
  const auto tree = engine::Json::Parse(text);
  engine::FromJson(made, tree);
  made.Deserialize(tree);
  return made;
}

class UserDocumentTest : public Stage {
 protected:
  std::int64_t FromNow(std::int64_t moment) { return moment - Utils::MillisecondsNow(); }
};

TEST_F(UserDocumentTest, FullPlayerIsReadInAllHisParts) {
  const auto document = Read<UserGetResponse>(Document("player.json"));
  const UserGetResponseData& user = document.user;
  EXPECT_FALSE(document.user_unconnected);
  EXPECT_EQ(document.Leaderboard.CoinValues.at("73150388"), 61800);
  EXPECT_EQ(document.showLoginAfterSession, 1000);

  EXPECT_EQ(user.sn_avatar_name, "Marlow");
  EXPECT_EQ(user.xp, 7250);
  EXPECT_EQ(user.experiments.at("daru_ads_bot"), 7);
  EXPECT_EQ(user.games_played_per_mode.at(RuleType::PARCHISI_RUSH).at(GameType::TYPE_4p), 6);
  EXPECT_EQ(user.gameWinsPerMode.at(GameType::TYPE_1v1), 68);
  EXPECT_EQ(user.gamesPlayedTimestampQueue->queue.size(), 3u);
  EXPECT_EQ(FromNow(user.ltvProfileAdTimer_.at("21")), 12 * kHour);

  const BetConfiguration& bets = user.daruBets.at("9_1");
  EXPECT_EQ(bets.BetAmount.at(1), 2500);
  EXPECT_FLOAT_EQ(bets.RewardMultiplier.at(1), 1.8f);
  EXPECT_EQ(bets.BoardName.at(1), "Snow Valley");
  EXPECT_EQ(user.gameServerMapping.at(0).host, "ws://127.0.0.1:8090");
  EXPECT_TRUE(user.microWinKillSwitchConfig->isBlockadeAnimationActive);
  EXPECT_EQ(user.leavePopUpKeys.at("2").at("cta_secondary"), "CANCEL_TOKEN");

  EXPECT_EQ(user.unity_config_versions.frameConfigurationVersion, "44");
  EXPECT_EQ(user.QuestConfigVersion, "204");
  EXPECT_EQ(engine::Json::Parse(user.QuestConfigString)["tasks"]["914"]["quantity"].Int(), 30);
  EXPECT_EQ(engine::Json::Parse(user.ChestConfigString)["ads"]["2"]["adLimit"].Int(), 5);
  EXPECT_EQ(user.BundleConfigVersion, "2");

  EXPECT_THAT(user.questInventory.at("dice"), ElementsAre("1", "2", "3", "5"));
  EXPECT_EQ(user.fragmentAssetProgress.at("dice").at("13"), 30);
  EXPECT_EQ(FromNow(user.RentableInventory.at("frame").at("9")), 120 * kHour);
  EXPECT_LT(user.chestSlots.at("1").opensAt, Utils::MillisecondsNow());
  EXPECT_EQ(FromNow(user.chestSlots.at("2").opensAt), kHour * 3 / 2);
  EXPECT_EQ(user.chestSlots.at("3").opensAt, Chest::kNotUnlocking);

  EXPECT_EQ(user.packInfo->CoinsPackInfos.at(1).FirstTimePurchaseBonus.Chips, 6000);
  EXPECT_EQ(user.packInfo->GemsPackInfos.at(5).GrantDetails.Gems, 3500);
  EXPECT_EQ(user.storeTagConfig->MostBought.at("2").Coin, "com.quillorn.pawnmere.coins_3");
  EXPECT_EQ(user.storeDiscountConfig->DiscountConfig.at("com.quillorn.pawnmere.cash_4").CrossedPrice, 560);
  EXPECT_EQ(user.starterPack->grantItems.at("dice"), "17");
  EXPECT_THAT(user.starterPack->crossPrice_, ElementsAre(400, 4.99));
  EXPECT_EQ(user.storeDailyDeals.reward.at("deal_2").reward.fragmentsRare, 10);
  EXPECT_EQ(user.storeDailyDeals.seasonDuration, 12);
  EXPECT_EQ(user.piggy_wallet_config.at(2).price.at(1), "2.99");

  EXPECT_EQ(user.vorlPassData->state, VorlPassState::Started);
  EXPECT_EQ(FromNow(user.vorlPassData->endTime), 384 * kHour);
  EXPECT_EQ(user.vorlPassData->uncollectedRewards->silverChest, 1);
  EXPECT_EQ(user.VorlPassConfigData->data["data"]["31"]["unlock_level"].Int(), 4);

  EXPECT_EQ(user.dailyChallengeData.tasks.at(0).taskProgress[1], 8);
  EXPECT_THAT(*user.dailyChallengeData.milestone.milestoneProgress, ElementsAre(4, 9));
  EXPECT_EQ(user.dailyChallengeUnlockLevel, 4);
  const DaruEvent& quest = user.EventsData.at("204");
  EXPECT_EQ(quest.milestoneData_.at(3).TasksData.at("906").progress_, 4);
  EXPECT_FALSE(quest.milestoneData_.at(7).isAvailableToUser_);
  EXPECT_EQ(user.EventReward.at("204").milestoneData_.at(5).rewards_.at("fragment"), R"({"dice":{"11":10}})");
  EXPECT_TRUE(user.EventReward.at("204").milestoneData_.at(2).taskRewardData_.at("903").hasCollected_);
  const MilestoneSkipConfig& skips = user.SkipConfig.at("204").milestoneSkipConfifgs_.at("1");
  EXPECT_EQ(skips.skipRemaining_, 2);
  EXPECT_THAT(skips.taskSkipConfig_.at("901").skipValues_, ElementsAre(5, 10, 15, 20));
  EXPECT_EQ(user.AchievementData->TaskData().at("4").rewardedTaskQuantity_, 100);
  EXPECT_EQ(user.miniEventsData->state, MiniEventsState::Started);
  EXPECT_EQ(user.miniEventsData->theme.assetBundleName, "minieventpirate");

  EXPECT_EQ(user.ldefs.at(5).TopRewards.at(0), 30000);
  EXPECT_EQ(user.historyStats_.totalPromoteCount_, 4);
  EXPECT_EQ(user.leagues.result.points, 18400);

  EXPECT_EQ(user.sn_friend_list.at(1), "73150388_1_10220000417735");
  EXPECT_EQ(user.referral_data->rewardType.at(2), InventoryCardType::FRAME);
  EXPECT_EQ(user.gameEndInviteBtnConfig->minimumNumberOfGames, 2);
  EXPECT_EQ(user.popupData.url, "/store/bundles");

  EXPECT_EQ(user.progressiveDbData.RewardData.at(7).Cash, 15);
  EXPECT_EQ(user.hatTrickUserRewardDto.reward.at(2).type, HatTrickRewardTypes::XP);
  EXPECT_EQ(user.RuvurarAredeUserDataDto->allRewardsTillNow.at(0).rewardAmount, 600);
  EXPECT_EQ(user.diceLandData->collectibleRequirements.at(5).at(2), (Collectible{"8", InventoryCardType::FRAME}));
  EXPECT_EQ(user.diceLandData->nextTheme.assetBundleName, "dicelanddesert");

  EXPECT_EQ(user.MaxAdsShowLimit.at("daru_collectable_ads"), 10);
  EXPECT_EQ(user.adsMilestoneConfig.totalRewardCount, 15);
  EXPECT_EQ(user.adsMilestoneConfig.milestones.at(15).chestReward, "GOLD");
  EXPECT_EQ(user.adsMilestoneInfo.timeRemainingForNextFreeReward, 14 * kHour);
  EXPECT_EQ(user.iosAttConfig.popupDatas.at(0).disallowText, "Not now");
  EXPECT_EQ(user.isEligibleForBannerAds, true);
  EXPECT_EQ(user.cashOnAdsCloseDelay, 3);
  EXPECT_EQ(user.lobbyNotificationsConfig["priority_red"].Size(), 10u);
  EXPECT_EQ(user.ftueLobby["fm"]["8"]["dice"]["assetId"].Text(), "13");
}

}  // namespace
