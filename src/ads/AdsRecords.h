#pragma once
// What the server tells of ads: how many, what they pay, and what watching many of them leads to.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "chests/Rewards.h"

// The rewarded video and how often it may be seen, under the names of the fields.
struct RewardedVideoData {
  std::string placementName;
  int viewCount = 0;

  FIELDS(placementName, viewCount)
};

// A track of rewards by the number of ads watched.
struct AdsMilestoneConfig {
  Rewards freeReward;
  OrderedMap<int, Rewards> milestones;
  int totalRewardCount = 0;  // the last milestone
  std::int64_t enableFeatureTime = 0, durationOfSeason = 0;
  int configVersionNumber = 0;

  void Deserialize(const engine::Json& data);
};

// How far a player has come on it.
struct AdsMilestoneRewardInfoDto {
  int numberOfAdsWatched = 0;
  bool isFreeRewardCollected = false;
  int configVersionNumber = 0;
  bool isChestRewardCollected = false;
  std::optional<std::int64_t> timeRemainingForNextFreeReward;  // ms from now; none where it wasn't told

  void Deserialize(const engine::Json& data);

  FIELDS(numberOfAdsWatched, isFreeRewardCollected, configVersionNumber, isChestRewardCollected,
         timeRemainingForNextFreeReward)
};

// A film has been booked; told with the progress on the track where it has moved that.
struct FilmBooked {
  std::optional<AdsMilestoneRewardInfoDto> progress;

  void Deserialize(const engine::Json& data);
};

// ---- The question whether ads may know the player, under the names of the fields

struct AttPopupData {
  std::string consentBody, customHeader, customBody, allowText, disallowText;

  FIELDS(consentBody, customHeader, customBody, allowText, disallowText)
};

struct IosAttConfig {
  std::vector<int> schedule;
  std::vector<AttPopupData> popupDatas;

  FIELDS(schedule, popupDatas)
};
