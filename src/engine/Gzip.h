#pragma once

#include <string>
#include <string_view>

namespace engine {

// What a gzip file holds. Throws when it is damaged or cut off, or holds more than `most` bytes.
std::string Gunzip(std::string_view packed, std::size_t most = 256'000'000);

}  // namespace engine
