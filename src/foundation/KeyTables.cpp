#include "foundation/KeyTables.h"

#include <charconv>

#include "foundation/QJLogger.h"

using engine::Json;
using engine::JsonWriter;

std::optional<int> WholeNumber(std::string_view text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<int> WordIndex(std::string_view word, std::initializer_list<std::string_view> words) {
  auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  for (const std::string_view& one : words)
    if (std::equal(word.begin(), word.end(), one.begin(), one.end(), isSame))
      return static_cast<int>(&one - words.begin());
  return std::nullopt;
}

void ReadAlways(const Json& from, std::initializer_list<ReadField> fields) {
  engine::JsonFinder members(from);
  for (const ReadField& one : fields) one.read(members[one.key], one.field, false);
}

void ReadPresent(const Json& from, std::initializer_list<ReadField> fields) {
  engine::JsonFinder members(from);
  for (const ReadField& one : fields)
    if (const Json& value = members[one.key]; !value.IsMissing()) one.read(value, one.field, false);
}

void ReadFitting(const Json& from, std::initializer_list<ReadField> fields) {
  if (!from.IsObject()) return;
  engine::JsonFinder members(from);
  for (const ReadField& one : fields)
    if (const Json& value = members[one.key]; !value.IsMissing()) one.read(value, one.field, true);
}

void ReadExpected(std::string_view record, const Json& from, std::initializer_list<ReadField> fields) {
  ReadFitting(from, fields);
  for (const ReadField& one : fields)
    if (!from.Has(one.key)) QJLogger::LogException(fmt::format("{}: cannot find {}", record, one.key));
}

void ReadVersioned(const Json& from, std::string& version, std::string& config) {
  if (!from.IsObject() || !from.Has("version") || !from.Has("config")) return;
  version = from["version"].Text();
  config = from["config"].Write();
}

void WriteMembers(JsonWriter& to, std::initializer_list<WrittenField> fields) {
  for (const WrittenField& one : fields) one.write(to.PlainKey(one.key), one.field);
}

void Wire::operator()(std::initializer_list<SharedField> fields) const {
  if (to_) {
    for (const SharedField& one : fields) one.out.write(to_->PlainKey(one.out.key), one.out.field);
    return;
  }
  engine::JsonFinder members(*from_);
  for (const SharedField& one : fields) one.in.read(members[one.in.key], one.in.field, false);
}
