#pragma once
// The settings of the SDK that ship with the app: texts by section and key.

#include "engine/World.h"
#include "sdk/Sections.h"

class ConfigFile : public engine::System {
 public:
  static ConfigFile& getInstance();  // throws when the file is missing or broken

  std::string Value(std::string_view section, std::string_view entry) const;  // throws when it is missing
  // A missing section is a fault of the file, and throws.
  std::string Value(std::string_view section, std::string_view entry, std::string_view other) const;
  // The other number also where the text is none.
  double Number(std::string_view section, std::string_view entry, double other) const;

  // For developers: these change the file that the next build ships.
  void UpdateData(const std::string& section, const std::string& entry, const std::string& value);
  void deleteSection(const std::string& section);

  ConfigFile();

 private:
  Sections sections_;
};
