#pragma once
// Where the player is, as far as the settings of his device tell.

#include <string>

#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/Unicode.h"

namespace LocationFinder {

// The English name of the region: "India".
inline std::string getCountry() {
  const std::string& locale = engine::The<engine::Device>().Info().locale;  // "IN-en_IN"
  return engine::Unicode::RegionName(locale.substr(0, locale.find('-')), "en");
}

// The app does not ask the device where it is.
inline std::string getLatitude() { return ""; }
inline std::string getLongitude() { return ""; }

}  // namespace LocationFinder
