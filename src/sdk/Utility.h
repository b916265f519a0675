#pragma once
// The files of the SDK, where a failure is logged and told but stops nobody. Paths are those of engine/Files.h.

#include <string>
#include <string_view>

namespace Utility {

bool WriteToFile(std::string_view path, std::string_view data);
bool AppendDataToFile(std::string_view path, std::string_view data);  // makes a missing one
std::string ReadFromFile(std::string_view path);                      // empty when it is missing or can't be read
bool DeleteFile(std::string_view path);                               // also when it was missing

}  // namespace Utility
