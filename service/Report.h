#pragma once
#include <fmt/format.h>

#include <cstdio>
#include <string>

namespace service {

// To the standard error stream, from any thread. Text that can't be printed is lost, and the servers go on.
inline void Report(const std::string& text) { std::fputs(fmt::format("service: {}\n", text).c_str(), stderr); }

}  // namespace service
