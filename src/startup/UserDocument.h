#pragma once
// All that the server knows of a player, as his login brings it. Each feature takes its own part.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/ConfigRecords.h"
#include "engagement/AdsRecords.h"
#include "leagues/LeagueRecords.h"
#include "minigames/HatTrickRecords.h"
#include "minigames/ScratchCardRecords.h"
#include "pass/VorlPassRecords.h"
#include "startup/Receipts.h"
#include "store/StoreDailyDeals.h"
#include "store/StoreRecords.h"

// A gift to those who log in.
struct RewardConfig {
  std::string itemType, assetId, packId;

  FIELDS(itemType, assetId, packId)
};

struct UserGetResponseData : QuestData {
  // ---- Who he is
  std::string pid, access_token, rcpt;
  int snid = 0;  // the social network, 1 for the one that there is
  std::string snuid, sn_avatar_name;
  int sn_avatar_id = 0;
  std::string country;
  int locale = 0, level = 0;
  std::int64_t xp = 0;
  std::int64_t chips_free = 0, chips_paid = 0;  // coins; the sum counts
  std::int64_t gems = 0;                        // cash
  int days_since_account_create = 0;
  bool ratingGivenStatus = false, IsDZeroUser = false, HasSeenMidGameDropOffReward = false;
  bool fb_access_token_expired = false, eligibleForPhoneCollection = false;
  int daysToDeleteAccount = 0;
  bool deleteAccountStarted = false;
  OrderedMap<std::string, std::int64_t> ltvProfileAdTimer_;  // avatars won by an ad: until when, ms since 1970
  std::int64_t ltvAdProfileGrantDuration = 0;                // ms
  OrderedMap<std::string, int> experiments;                  // variants by name

  // ---- What he has played
  std::int64_t games_played = 0, totalEarnings = 0, pawnsCaptured = 0;
  int games_won = 0;
  OrderedMap<RuleType, OrderedMap<GameType, std::int64_t>> games_played_per_mode;
  OrderedMap<GameType, std::int64_t> gameWinsPerMode;
  std::optional<GamesPlayedTimestampQueue> gamesPlayedTimestampQueue;

  // ---- Games
  StringBetConfigDictionary daruBets;
  int rushModeUnlockLevel = 0, powerup_help_start = 0, powerup_help_interval = 0;
  int maxChatLengthLimit = 0, suggestionPopupTimerInteractiveBot = 0;
  std::vector<std::string> normalSfxDiceList;
  std::optional<MicroWinKillSwitchConfig> microWinKillSwitchConfig;
  OrderedMap<std::string, OrderedMap<std::string, std::string>> leavePopUpKeys;  // texts by variant
  std::string pacWinnerName;

  // ---- Servers
  std::string newDefaultRouter;
  std::vector<std::string> fallback_routers;
  std::vector<GameServerMappingInfo> gameServerMapping;
  std::string liveServerAddress, sslLiveServerAddress, newLibCheckAddress, fallbackGS;

  // ---- Configurations; those inside this document come as JSON texts
  AnnouncedConfigVersions unity_config_versions;
  int downloadManagerLimit = 0;
  bool enableInGameDownload = false;
  std::string QuestConfigVersion, QuestConfigString;
  std::string NewStoreConfigVersion, NewStoreConfigString;
  std::string LeaderboardConfigVersion, LeaderboardConfigs;
  std::string AchievementConfigVersion, AchievementConfigString;
  std::string PiggyConfigVersion, PiggyConfigString;
  std::string ChestConfigVersion, ChestConfigString;
  std::string NoAdsConfigVersion, NoAdsConfigString;
  std::string BundleConfigVersion;
  engine::Json BundleData;

  // ---- Items and chests
  InventoryAssetUsed questAssetUsed;
  InventoryAssets questInventory;
  FragmentProgress fragmentAssetProgress;
  InventoryProgressLeft inventoryProgressLeft;
  RentableInventoryAssets RentableInventory;
  InventoryOrdering inventoryOrdering;
  std::string emojiPopupArrangement;
  StringChestDictionary chestSlots;
  bool chestFTUEEnabled = false;
  int chestAdsWatchedToday = 0;
  std::vector<RewardConfig> login_reward_data;

  // ---- The lucky chest and its keys
  std::string chest_name, lucky_code;
  std::vector<int> luckyCards;
  std::vector<std::string> inbox_virals;

  // ---- Store
  std::string viewName;
  std::optional<StorePricingModel> packInfo;
  std::vector<std::string> storeItems;
  OrderedMap<std::string, std::int64_t> StorePackExpiryTime;  // ms since 1970
  std::optional<StoreTagConfig> storeTagConfig;
  std::optional<StoreDiscountConfig> storeDiscountConfig;
  std::optional<StarterPack> starterPack;
  std::int64_t startPackTimeLeft = 0;  // s
  bool canShowStarterPackPopup = false;
  StoreDailyDealsModel storeDailyDeals;
  engine::Json NoAdsData;
  std::vector<PiggyWalletConfig> piggy_wallet_config;
  int piggy_wallet = 0, piggy_break_count = 0, max_piggy_break_count = 0;
  bool piggy_turned_on = false;
  std::int64_t piggy_reset_timer = 0;  // ms
  int piggy_timer_level = 0;

  // ---- Season pass
  std::optional<VorlPassData> vorlPassData;
  std::optional<::VorlPassConfigData> VorlPassConfigData;

  // ---- Challenges and events
  DailyChallengeData dailyChallengeData;
  std::optional<int> dailyChallengeUnlockLevel;
  int questUnlockLevel = 0;
  std::vector<std::string> futureEventIds, deleteIds;
  std::string unlockedForEventId;
  std::int64_t serverTimeForQuest = 0, buffertime = 0;
  OrderedMap<std::string, std::string> EventEndReward;
  std::optional<Achievement> AchievementData;
  std::vector<float> achievementNotifValues;
  std::optional<MiniEventsData> miniEventsData;
  MiniEventsUncollectedRewards miniEventsUncollectedRewards;
  int miniEventsMinLevel = 0;

  // ---- Leagues and leaderboards
  bool canJoinLeagues = false, wasUserInactive = false, league_in_cooldown = false;
  int league_enable_level = 0, firstLeague = 0;
  std::int64_t league_cooldown_timer = 0, league_season_timer = 0;  // s
  std::vector<LeagueDef> ldefs;
  LeagueHistoryStats historyStats_;
  UserGetLeagueObject leagues;
  std::int64_t currentServerTime = 0;
  std::vector<std::string> availableLBTypes = std::vector<std::string>(3);

  // ---- Friends and referrals
  std::vector<std::string> in_app_friend_list, sn_friend_list;
  std::string promo_code, user_referral_code;
  std::int64_t refGrant = 0;
  bool hideReferralCode = false;
  UserPromoData promo_data;
  OrderedMap<PromotionType, int> promotionCountMap;
  std::optional<UserReferralData> referral_data;
  RefFriendData friendRefCodeData;
  std::optional<LobbyInviteBtnRedDotConfig> lobbyInviteBtnRedDotConfig;
  std::optional<::LobbyInviteBtnTooltipConfig> LobbyInviteBtnTooltipConfig;
  std::optional<GameEndInviteBtnConfig> gameEndInviteBtnConfig;
  std::int64_t referralAutoPopupTime = 0;  // ms
  PromoData popupData;

  // ---- Bonuses and mini-games
  bool daily_bonus_granted = false;
  std::int64_t time_remaining_in_next_collect = 0, dlb_off = 0;  // s
  DailyBonusMeta bMeta;
  ProgressiveDailyBonusMeta progressiveDbData;
  HatTrickUserRewardDto hatTrickUserRewardDto;
  std::optional<::RuvurarAredeUserDataDto> RuvurarAredeUserDataDto;
  std::int64_t jackpot_default_betamount = 0;
  bool jackpotCashTurn = false;
  std::string jackpotCashBetFormula;
  std::optional<DiceLandData> diceLandData;

  // ---- Ads
  bool showAds = false, AFIE = false;
  int maxLimit = 0, hasMaxLimit = 0;  // of interstitials
  int ads_reward = 0, adsCoinRewardValue = 0;
  RewardedVideoData offerwallData;
  OrderedMap<std::string, int> AdsShownCount, MaxAdsShowLimit;  // by placement
  std::int64_t cashOnAdsReward = 0;
  float cashOnAdsCooldown = 0;  // days
  int cashOnAdsCloseDelay = 0;  // s
  std::optional<bool> isEligibleForBannerAds;
  AdsMilestoneConfig adsMilestoneConfig;
  AdsMilestoneRewardInfoDto adsMilestoneInfo;
  IosAttConfig iosAttConfig;

  // ---- For the controllers of the lobby's badges and of its hints, as it came
  engine::Json lobbyNotificationsConfig, ftueLobby;

  void Deserialize(const engine::Json& data);

  FIELDS(pid, access_token, rcpt, snid, snuid, sn_avatar_name, sn_avatar_id, country, locale, level, xp, chips_free,
         chips_paid, gems, ratingGivenStatus, IsDZeroUser, HasSeenMidGameDropOffReward, fb_access_token_expired,
         eligibleForPhoneCollection, daysToDeleteAccount, deleteAccountStarted, games_played, totalEarnings,
         pawnsCaptured, games_won, powerup_help_start, powerup_help_interval, maxChatLengthLimit, pacWinnerName,
         newDefaultRouter, liveServerAddress, sslLiveServerAddress, newLibCheckAddress, fallbackGS,
         unity_config_versions, downloadManagerLimit, enableInGameDownload, questAssetUsed, inventoryOrdering,
         emojiPopupArrangement, chestFTUEEnabled, chestAdsWatchedToday, login_reward_data, chest_name, lucky_code,
         luckyCards, inbox_virals, viewName, storeItems, startPackTimeLeft, canShowStarterPackPopup, piggy_wallet,
         piggy_break_count, max_piggy_break_count, piggy_turned_on, piggy_reset_timer, piggy_timer_level,
         dailyChallengeData, questUnlockLevel, futureEventIds, unlockedForEventId, serverTimeForQuest, buffertime,
         achievementNotifValues, miniEventsUncollectedRewards, canJoinLeagues, wasUserInactive, league_in_cooldown,
         league_enable_level, firstLeague, league_cooldown_timer, league_season_timer, leagues, currentServerTime,
         availableLBTypes, promo_code, user_referral_code, refGrant, hideReferralCode, promo_data, friendRefCodeData,
         popupData, daily_bonus_granted, time_remaining_in_next_collect, dlb_off, bMeta, jackpot_default_betamount,
         jackpotCashTurn, jackpotCashBetFormula, AFIE, maxLimit, hasMaxLimit, ads_reward, offerwallData,
         cashOnAdsReward, iosAttConfig)
};

// The coins of friends, by pid.
struct LeaderboardData {
  OrderedMap<std::string, std::int64_t> CoinValues;

  void Deserialize(const engine::Json& data);
};

// A private table that he was invited to.
struct UserGetRoomInfo {
  std::int64_t BetAmount = 0;
  std::string LiveServerAddress, SslLiveServerAddress, RoomId;
  RuleType RType = RuleType::NONE;
  bool isVideoAudioEnabled = false;
  std::string AgoraToken;

  void Deserialize(const engine::Json& data);
};

struct UserGetResponse {
  UserGetResponseData user;
  std::optional<UserGetResponseData> user_unconnected;  // who he was before he logged in to the social network
  bool chat_blocked = false;
  std::int64_t chat_blocked_till = 0;
  std::string country;
  LeaderboardData Leaderboard;
  UserGetRoomInfo RoomInfo;
  bool OfflineUser = false;  // made on this device
  int showLoginAfterSession = 0;
  bool isDeleted = false;  // then there is nothing more

  void Deserialize(const engine::Json& data);

  FIELDS(user, user_unconnected, chat_blocked, chat_blocked_till, country, isDeleted)
};
