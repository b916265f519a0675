#pragma once
// The dates and looks of seasons, as several features have them.

#include <cstdint>
#include <string>

#include "engine/Json.h"

struct SeasonTimes {
  std::int64_t promotionTime = 0, startTime = 0, endTime = 0;  // ms since 1970

  // From {"promotion_time":-5000}, in ms from now.
  void Deserialize(const engine::Json& time);

  FIELDS(promotionTime, startTime, endTime)
};

struct ThemeBundle {
  std::string themeName, assetBundleName;
  std::uint32_t version = 0, crc = 0;  // of the bundle

  void Deserialize(const engine::Json& data);

  FIELDS(themeName, assetBundleName, version, crc)
};
