#pragma once
// JSON trees, and records to and from JSON.

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Fields.h"

namespace engine {

template <class T>
class JsonWalk;

// A read-only view of a tree, which it keeps alive. A missing member and null chain and read as 0, false, no text or
// empty; a present member of another kind, read as a list or an object, throws. Members keep the order of the text.
//
//   for (Json player : message["players"].Items()) Seat(player["name"].Text(), player["coins"].Int64());
class Json {
 public:
  Json() = default;                          // missing
  static Json Parse(std::string_view text);  // throws with the place and the reason
  static std::optional<Json> TryParse(std::string_view text);

  Json operator[](std::string_view key) const;
  Json operator[](std::size_t index) const;
  bool Has(std::string_view key) const;                        // also when it is null
  Json At(std::initializer_list<std::string_view> way) const;  // missing where something on the way is no object

  bool IsMissing() const;
  bool IsNull() const;  // or missing
  bool IsBool() const;
  bool IsNumber() const;
  bool IsText() const;
  bool IsList() const;
  bool IsObject() const;

  // Numbers read as text and texts as numbers, 0 if they are none. Both integers cut towards zero and stop at their
  // limits; of a text, Int64 wants a whole number. Bool of a number is true, and of a text unless it is empty or
  // "false" in any case. Lists and objects read as 0, false and no text.
  int Int() const;
  std::int64_t Int64() const;
  float Float() const;
  double Double() const;
  bool Bool() const;
  std::string Text() const;
  std::optional<std::string> OptionalText() const;  // none when missing or null

  std::size_t Size() const;  // of a list or an object
  // To loop over.
  JsonWalk<Json> Items() const;
  struct Member;
  JsonWalk<Member> Members() const;

  std::string Write() const;  // without blanks; null for a missing one

 private:
  friend struct JsonAccess;
  std::shared_ptr<const void> root_;
  const void* value_ = nullptr;
};

struct Json::Member {
  std::string_view key;  // lives as long as the value
  Json value;
};

namespace detail {
// To the one behind it, which must be there.
void StepOn(Json& item);
void StepOn(Json::Member& member);
}  // namespace detail

// One item or member after the other. What it shows changes with each step.
template <class T>
class JsonWalk {
 public:
  JsonWalk(T first, std::size_t count) : at_(std::move(first)), left_(count) {}

  struct Iterator {
    JsonWalk& walk;
    const T& operator*() const { return walk.at_; }
    Iterator& operator++() {
      if (--walk.left_ > 0) detail::StepOn(walk.at_);
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return walk.left_ == 0; }
  };
  Iterator begin() { return {*this}; }
  std::default_sentinel_t end() const { return {}; }

 private:
  T at_;
  std::size_t left_;
};

// The quick way to many members of one object. What it found holds until it finds the next.
class JsonFinder {
 public:
  explicit JsonFinder(const Json& object);  // throws as reading a member does
  const Json& operator[](std::string_view key);

 private:
  const void* object_;
  Json found_;
};

// Writes JSON text member by member. Integers are written as 1, reals as 1.0, what is no number as null; broken UTF-8
// is mended, so that every reader takes the text.
//
//   JsonWriter out;
//   out.Object().Key("MI").Value("ia").Key("MP").Record(parameters).End();
class JsonWriter {
 public:
  JsonWriter& Object();
  JsonWriter& List();
  JsonWriter& End();  // of the innermost object or list
  JsonWriter& Key(std::string_view key);
  JsonWriter& Key(std::int64_t number);
  JsonWriter& PlainKey(std::string_view key);  // of letters and digits, as in the tables of records
  JsonWriter& Value(std::string_view text);
  JsonWriter& Value(const char* text) { return Value(std::string_view(text)); }
  JsonWriter& Value(const std::string& text) { return Value(std::string_view(text)); }
  JsonWriter& Value(bool value);
  template <std::integral T>
  JsonWriter& Value(T value) {
    return std::is_signed_v<T> ? Integer(value) : Natural(value);
  }
  JsonWriter& Value(double value);
  JsonWriter& Value(float value);
  JsonWriter& Value(const Json& value);
  JsonWriter& Null();
  template <class T>
  JsonWriter& Record(const T& record) {
    return Typed(&record, *TypeOf<T>());
  }
  JsonWriter& Typed(const void* value, const Type& type);

  std::string_view Text() const { return {text_.data(), size_}; }
  std::string Take();

 private:
  JsonWriter& Integer(std::int64_t value);
  JsonWriter& Natural(std::uint64_t value);
  template <class T>
  JsonWriter& Digits(T value);
  JsonWriter& Open(char bracket, char closing);
  JsonWriter& Plain(std::string_view text);
  JsonWriter& Quote(std::string_view text);

  // Where the next value or key goes, behind its comma, with room for that many characters and a colon.
  char* Begin(std::size_t size);
  JsonWriter& Wrote(const char* end);

  std::string text_;  // longer than what is written
  std::size_t size_ = 0;
  std::string open_;  // the closing brackets that are due
  bool first_ = true;
};

// Reads by field name into a value that has its defaults: unknown members are ignored, a missing or wrongly typed one
// leaves the default, nested records, lists and maps are filled.
//
// An integer and an enum take any number in their range, cut towards zero; a real any number; a text, a bool, a list
// and a map only their own kind; an asset its name. Null empties an optional. Lists and maps lose what they held; an
// item of the wrong kind becomes a default one, so that the others keep their places. A member that comes twice is read
// twice.
void ReadTyped(void* value, const Type& type, const Json& from);
// The same from text, without a tree. Throws when the text is no JSON; the value is then half filled at most.
void ReadTyped(void* value, const Type& type, std::string_view text);

template <class T>
void FromJson(T& record, const Json& from) {
  ReadTyped(&record, *TypeOf<T>(), from);
}
template <class T>
void FromJson(T& record, std::string_view text) {
  ReadTyped(&record, *TypeOf<T>(), text);
}

// In the order of declaration, without blanks. Unset text is "", an unset list [], an unset optional null, an enum its
// number.
template <class T>
std::string ToJson(const T& record) {
  return JsonWriter().Record(record).Take();
}

}  // namespace engine
