#include "engine/Fields.h"

#include <charconv>

namespace engine {

const Field* FindField(const FieldTable& fields, std::string_view name, std::size_t& next) {
  auto find = [&](std::size_t from, std::size_t to) -> const Field* {
    for (std::size_t i = from; i < to; ++i) {
      if (fields[i].name.size() != name.size() || fields[i].name != name) continue;
      next = i + 1;
      return &fields[i];
    }
    return nullptr;
  };
  const std::size_t start = std::min(next, fields.size());
  const Field* found = find(start, fields.size());
  return found ? found : find(0, start);
}

namespace detail {

void TableMaker::Add(std::string_view& names, char* field, const Type* type) {
  auto comma = names.find(',');
  std::string_view name = names.substr(0, comma);
  names = comma == names.npos ? std::string_view() : names.substr(comma + 1);
  name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
  table.push_back({std::string(name), static_cast<std::size_t>(field - base), type});
}

std::string KeyText(std::int64_t number) { return std::to_string(number); }

std::int64_t KeyNumber(std::string_view text) {
  std::int64_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}  // namespace detail
}  // namespace engine
