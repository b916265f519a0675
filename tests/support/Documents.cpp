#include "support/Documents.h"

#include <fstream>
#include <regex>
#include <sstream>

#include "foundation/Clock.h"

std::string Document(std::string_view name) {
  std::ifstream file(fmt::format("{}/{}", PAWNMERE_DOCUMENTS, name));
  if (!file) throw std::runtime_error(fmt::format("there is no document {}", name));
  std::ostringstream content;
  content << file.rdbuf();
  std::string text = std::move(content).str(), filled;

  static const std::regex moment("\"@(now|date|days)([+-][0-9]+)?\"");  // a date is a text nobody looks at here
  auto rest = text.cbegin();
  for (std::smatch found; std::regex_search(rest, text.cend(), found, moment); rest = found[0].second) {
    const std::int64_t seconds = found[2].matched ? std::stoll(found[2]) : 0;
    filled.append(rest, found[0].first);
    if (found[1] == "now") filled += fmt::format("{}", Utils::MillisecondsNow() + seconds * 1000);
    if (found[1] == "days") filled += fmt::format("{}", Utils::SecondsNow() / 86400);
    if (found[1] == "date") filled += "\"2026-12-22T18:00:00Z\"";
  }
  return filled.append(rest, text.cend());
}
