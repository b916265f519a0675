#include "sdk/Sections.h"

#include "engine/Json.h"

Sections ReadSections(std::string_view json) {
  Sections sections;
  for (const auto& section : engine::Json::Parse(json).Members()) {
    auto& entries = sections[std::string(section.key)];
    for (const auto& [key, value] : section.value.Members())
      entries[std::string(key)] = value.IsBool() ? (value.Bool() ? "True" : "False") : value.Text();
  }
  return sections;
}

static std::string Quoted(const std::string& text) { return engine::JsonWriter().Value(text).Take(); }

std::string WriteSections(const Sections& sections) {
  std::string text = "{";
  for (const char* comma = "\n"; const auto& [section, entries] : sections) {
    text += fmt::format("{}  {}: {{", std::exchange(comma, ",\n"), Quoted(section));
    for (const char* inner = "\n"; const auto& [entry, value] : entries)
      text += fmt::format("{}    {}: {}", std::exchange(inner, ",\n"), Quoted(entry), Quoted(value));
    text += entries.empty() ? "}" : "\n  }";
  }
  return text + "\n}\n";
}
