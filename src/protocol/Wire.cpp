#include "protocol/Wire.h"

#include <charconv>

#include "protocol/PacketConstants.h"

using engine::Json;
using engine::JsonWriter;

std::optional<int> WholeNumber(std::string_view text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

void ReadAlways(const Json& from, std::initializer_list<ReadField> fields) {
  for (const ReadField& one : fields) one.read(from[one.key], one.field);
}

void ReadPresent(const Json& from, std::initializer_list<ReadField> fields) {
  for (const ReadField& one : fields)
    if (Json value = from[one.key]; !value.IsMissing()) one.read(value, one.field);
}

void WriteMembers(JsonWriter& to, std::initializer_list<WrittenField> fields) {
  for (const WrittenField& one : fields) one.write(to.Key(one.key), one.field);
}

std::string MessageText(std::string_view id, std::initializer_list<WrittenField> parameters) {
  JsonWriter out;
  out.Object().Key(PacketConstants::HEADER::MESSAGE_ID).Value(id);
  out.Key(PacketConstants::HEADER::MESSAGE_PARAMS).Object();
  WriteMembers(out, parameters);
  return out.End().End().Take();
}

void Wire::operator()(std::initializer_list<SharedField> fields) const {
  for (const SharedField& one : fields) {
    if (from_)
      one.in.read((*from_)[one.in.key], one.in.field);
    else
      one.out.write(to_->Key(one.out.key), one.out.field);
  }
}
