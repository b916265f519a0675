#pragma once
// The next dice travel scrambled, so that nobody reads them off the wire before they are thrown.

#include <cstdint>
#include <string_view>

namespace Utils {

// The die's value. `companion` came along with it, 0 for a value that was sent plain; `roomNumber` is the running
// game's. The server sends value + 31 * companion + roomNumber, in 32 bits that wrap around.
constexpr std::int32_t decodeNum(std::int32_t number, std::int32_t companion, std::int32_t roomNumber) {
  if (companion == 0) return number;
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(number) - 31u * static_cast<std::uint32_t>(companion) -
                                   static_cast<std::uint32_t>(roomNumber));
}

// A number below a million that both sides make of a room's id.
constexpr std::int32_t getRoomNum(std::string_view roomId) {
  std::int32_t number = 0;
  for (unsigned char letter : roomId) number = (number * 31 + letter) % 1'000'000;
  return number;
}

}  // namespace Utils
