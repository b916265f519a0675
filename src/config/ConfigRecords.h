#pragma once
// What the user's document tells of configurations.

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
