#include "sdk/DiskCacheHandler.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "sdk/QJException.h"
#include "sdk/Utility.h"

namespace {

constexpr const char* kFile = "DADURCache.txt";

std::string Quoted(const std::string& text) { return engine::JsonWriter().Value(text).Take(); }

}  // namespace

DiskCacheHandler& DiskCacheHandler::getInstance() { return engine::The<DiskCacheHandler>(); }

DiskCacheHandler::DiskCacheHandler() {
  try {
    const std::string text = engine::Files::Read(kFile).value_or("");
    if (text.empty()) return;
    for (const auto& section : engine::Json::Parse(text).Members())
      for (auto& entries = sections_[std::string(section.key)]; const auto& entry : section.value.Members())
        entries[std::string(entry.key)] = entry.value.Text();
  } catch (const std::exception& error) {  // it begins anew
    QJLogger::error("DiskCacheHandler", error.what());
    sections_.clear();
    Utility::DeleteFile(kFile);
  }
}

std::string DiskCacheHandler::Value(const std::string& section, const std::string& entry) const {
  auto found = sections_.find(section);
  if (found == sections_.end()) throw QJException(fmt::format("Key:{} not found", section));
  auto value = found->second.find(entry);
  if (value == found->second.end()) throw QJException(fmt::format("Key:{} not found", entry));
  return value->second;
}

std::string DiskCacheHandler::Value(const std::string& section, const std::string& entry, const std::string& other) {
  return sections_[section].try_emplace(entry, other).first->second;
}

void DiskCacheHandler::UpdateData(const std::string& section, const std::string& entry, const std::string& value) {
  sections_[section][entry] = value;
  SaveToFile();
}

void DiskCacheHandler::deleteSection(const std::string& section) {
  sections_.erase(section);
  SaveToFile();
}

void DiskCacheHandler::deleteSectionEntry(const std::string& section, const std::string& entry) {
  if (auto found = sections_.find(section); found != sections_.end()) found->second.erase(entry);
  SaveToFile();
}

void DiskCacheHandler::SaveToFile() const {
  std::string text = "{";
  for (const char* comma = "\n"; const auto& [section, entries] : sections_) {
    text += fmt::format("{}  {}: {{", std::exchange(comma, ",\n"), Quoted(section));
    for (const char* inner = "\n"; const auto& [entry, value] : entries)
      text += fmt::format("{}    {}: {}", std::exchange(inner, ",\n"), Quoted(entry), Quoted(value));
    text += entries.empty() ? "}" : "\n  }";
  }
  Utility::WriteToFile(kFile, text + "\n}\n");
}
