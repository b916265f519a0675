#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace engine {

std::array<std::uint8_t, 32> Sha256(std::string_view bytes);

}  // namespace engine
