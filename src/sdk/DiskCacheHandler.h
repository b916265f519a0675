#pragma once
// The small store of the SDK: texts by section and key, kept across runs.

#include "engine/World.h"
#include "sdk/Sections.h"

class DiskCacheHandler : public engine::System {
 public:
  static DiskCacheHandler& getInstance();

  std::string Value(const std::string& section, const std::string& entry) const;  // throws when it is missing
  // From then on the other one stands there, and is kept with the next change.
  std::string Value(const std::string& section, const std::string& entry, const std::string& other);

  // Each change is on disk when the call returns.
  void UpdateData(const std::string& section, const std::string& entry, const std::string& value);
  void deleteSection(const std::string& section);
  void deleteSectionEntry(const std::string& section, const std::string& entry);

  DiskCacheHandler();

 private:
  void SaveToFile() const;

  Sections sections_;
};
