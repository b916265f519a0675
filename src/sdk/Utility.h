#pragma once
// The files of the SDK, where a failure is logged and told but stops nobody. Paths are those of engine/Files.h.

#include <string>
#include <string_view>

namespace Utility {

bool WriteToFile(std::string_view path, std::string_view data);
bool AppendDataToFile(std::string_view path, std::string_view data);  // makes a missing one
std::string ReadFromFile(std::string_view path);                      // empty when it is missing or can't be read
bool DeleteFile(std::string_view path);                               // also when it was missing

// ---- Packed files; these throw when one is damaged.

// "levels-final.gz" becomes "levels" in that folder. Gives its path, empty when it was there before.
std::string UncompressFile(std::string_view path, std::string_view extractPath);
// All in the archive's own top folder comes to `extractFolder`. Names that lead out of it are left out.
void ExtractTarGz(std::string_view filename, std::string_view extractPath, std::string_view extractFolder);
void ExtractTar(std::string_view archive, std::string_view outputDir, std::string_view extractFolder);

}  // namespace Utility
