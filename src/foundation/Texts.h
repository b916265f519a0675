#pragma once
// Cutting, reading and comparing texts.

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Json;
}

namespace Utils {

bool IsBlank(std::string_view text);  // also when it is empty
std::string_view Trim(std::string_view text);
// Keeps empty pieces; a blank text has none.
std::vector<std::string> Split(std::string_view text, char separator);

// "a=1&b=2" by name, as written; the last one of a name counts. Pieces without "=" are left out.
std::map<std::string, std::string> ParseQueryParams(std::string_view query);
// "%20" to " "; "+" stays.
std::string DecodeURL(std::string_view path);

// Long texts end with the `prefix`, inside the length.
std::string TruncateString(std::string_view text, int length = 10, std::string_view prefix = "...");
// The last characters for a log line; "null" and "error" for a text that is missing or too short.
std::string EndSubstring(const std::optional<std::string>& text, int length);
std::string LowerCase(std::string text);  // of the letters A to Z
// With a capital first.
std::string ConvertToViewName(std::string_view name);
// Empty when there is none.
std::string GetFirstKey(const engine::Json& json);

// The same keys with equal values, in any order.
template <class Map>
bool AreDictionariesEqual(const Map& a, const Map& b) {
  return a.size() == b.size() && std::all_of(a.begin(), a.end(), [&b](const auto& one) {
           auto other = b.find(one.first);
           return other != b.end() && other->second == one.second;
         });
}

}  // namespace Utils
