#include "sdk/ConfigFile.h"

#include <charconv>

#include "engine/Assets.h"
#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "sdk/QJException.h"

static constexpr const char* kPath = "dadur/qjsdkconfig/config.json";

ConfigFile& ConfigFile::getInstance() { return engine::The<ConfigFile>(); }

ConfigFile::ConfigFile() {
  const std::optional<std::string> text = engine::Assets::Read(kPath);
  if (!text) {
    QJLogger::fatal("ConfigReader", "Unable to find/load config file as text asset");
    throw QJException("At ConfigFile Unable to locate config file as test asset");
  }
  try {
    sections_ = ReadSections(*text);
  } catch (const std::exception& error) {
    throw QJException("The SDK can't be configured, its configuration file is broken: ", error);
  }
}

std::string ConfigFile::Value(std::string_view section, std::string_view entry) const {
  auto found = sections_.find(section);
  if (found == sections_.end()) throw std::runtime_error(fmt::format("Key{} not found", section));
  auto value = found->second.find(entry);
  if (value == found->second.end()) throw std::runtime_error(fmt::format("Key {} not found", entry));
  return value->second;
}

std::string ConfigFile::Value(std::string_view section, std::string_view entry, std::string_view other) const {
  auto found = sections_.find(section);
  if (found == sections_.end()) throw std::runtime_error(fmt::format("Key {} is not found", section));
  auto value = found->second.find(entry);
  return value == found->second.end() ? std::string(other) : value->second;
}

double ConfigFile::Number(std::string_view section, std::string_view entry, double other) const {
  const std::string text = Value(section, entry, "");
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(number) ? number : other;
}

void ConfigFile::UpdateData(const std::string& section, const std::string& entry, const std::string& value) {
  sections_[section][entry] = value;
  engine::Assets::Write(kPath, WriteSections(sections_));
}

void ConfigFile::deleteSection(const std::string& section) {
  sections_.erase(section);
  engine::Assets::Write(kPath, WriteSections(sections_));
}
