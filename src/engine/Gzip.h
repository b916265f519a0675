#pragma once

#include <string>
#include <string_view>

namespace engine {

// What was packed by gzip. Throws when it is damaged, or would take more than that many bytes.
std::string Gunzip(std::string_view packed, std::size_t most = 256 << 20);

}  // namespace engine
