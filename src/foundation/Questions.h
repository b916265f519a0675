#pragma once
// What the lower storeys ask of the upper ones. The app fills in the answers as it starts; until then, and in tests,
// these defaults hold.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/World.h"
#include "foundation/Enums.h"

class Achievement;
struct GameRule;

struct Questions : engine::System {
  // The player's; empty while there is none.
  std::function<std::string()> locale = [] { return std::string(); };  // "IND" in India
  std::function<std::string()> currencySymbol = [] { return std::string(); };
  std::function<int(std::string_view experiment)> variant = [](std::string_view) { return 0; };  // 0 for none

  // The running game's
  std::function<RuleType()> ruleType = [] { return RuleType::NONE; };
  std::function<int()> roomNumber = [] { return 0; };      // Utils::getRoomNum of its room
  std::function<float()> bannerHeight = [] { return 0; };  // pixels that the ad takes at the top of the screen
  // Where a seat's pawn stands on the board; none for an empty seat.
  std::function<std::optional<int>(int seat, int pawnId)> pawnPosition = [](int, int) { return std::nullopt; };

  // Of the configurations; null for a rule type without a record.
  std::function<const GameRule*(RuleType)> gameRule = [](RuleType) { return nullptr; };

  // The player's own, null while achievements are not running.
  std::function<const Achievement*()> achievement = [] { return nullptr; };
  std::function<bool()> isDiceLandOn = [] { return false; };

  std::function<bool()> isLoadingScene = [] { return false; };
  std::function<bool()> isDebugBuild = [] { return false; };

  struct Space {
    std::int64_t occupied = 0, free = 0;  // bytes
  };
  std::function<Space()> assetCache = [] { return Space(); };

  // At the first start after an update: takes the preferences of the app before this one into the settings.
  std::function<void()> takeOldPreferences = [] {};
  // That app knew this device by another id, which is reported once.
  std::function<void(const std::string& id)> noteOldDeviceId = [](const std::string&) {};
};

// Ask().locale()
Questions& Ask();
