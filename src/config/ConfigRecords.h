#pragma once
// The parts of the player's document that are about configurations.

#include <string>

#include "engine/Json.h"

// The versions of those that can be downloaded.
struct AnnouncedConfigVersions {
  std::string baseConfigurationVersion, diceConfigurationVersion, frameConfigurationVersion, storeConfigurationVersion,
      emojiConfigurationVersion, emojiPackConfigurationVersion, giftConfigurationVersion, chestConfigurationVersion,
      boardConfigurationVersion, gameFtueConfigVersion, fakeNameInGoldConfigVersion;

  FIELDS(baseConfigurationVersion, diceConfigurationVersion, frameConfigurationVersion, storeConfigurationVersion,
         emojiConfigurationVersion, emojiPackConfigurationVersion, giftConfigurationVersion, chestConfigurationVersion,
         boardConfigurationVersion, gameFtueConfigVersion, fakeNameInGoldConfigVersion)
};

// Which of the small celebrations in a game are on.
struct MicroWinKillSwitchConfig {
  bool isHomeLaneAnimationActive = false, isKillAnimationActive = false, isTokenOutOfNestAnimationActive = false,
       isBlockadeAnimationActive = false, isSafeSpaceAnimationActive = false, isAchievementsAnimationActive = false;

  void Deserialize(const engine::Json& data);  // reports what is missing
};
