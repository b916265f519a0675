#pragma once
#include <fmt/format.h>

#include <cstdio>
#include <string>

namespace service {

// To the standard error stream, from any thread.
inline void Report(const std::string& text) { fmt::print(stderr, "service: {}\n", text); }

}  // namespace service
