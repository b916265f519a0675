#pragma once
// The files of the SDK, where a failure is logged and told but stops nobody. Paths are those of engine/Files.h.

#include <exception>
#include <istream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "sdk/CrashlyticsUtils.h"

struct ErrorResponse {
  std::string error;
};

namespace Utility {

// ---- Folders
bool DirExists(std::string_view path);
bool CreateDir(std::string_view path);                                       // true also when it was there
std::optional<std::vector<std::string>> GetAllFiles(std::string_view path);  // none when the folder is missing

// ---- Files
bool FileExists(std::string_view path);
bool CreateFile(std::string_view path);  // with one empty line, when it is missing
bool WriteToFile(std::string_view path, std::string_view data);
// Makes a missing one. Any thread may append; where another one is just doing so, this one fails.
bool AppendDataToFile(std::string_view path, std::string_view data);
std::string ReadFromFile(std::string_view path);  // empty when it is missing or can't be read
bool DeleteFile(std::string_view path);           // true also when it was missing
// Nothing when it is missing. Throws when it fails, as all that follows.
void RenameFile(std::string_view oldFileName, std::string_view newFileName);

// ---- Archives
// Unpacks "levels-final.gz" to "levels" in the other folder, and gives its path; empty when that file was there.
std::string UncompressFile(std::string_view path, std::string_view extractPath);
// The folder at the top of the archive becomes `extractFolder` in `outputDir`. Names that lead out of it are left out.
void ExtractTarGz(std::string_view filename, std::string_view outputDir, std::string_view extractFolder);
void ExtractTarGz(std::istream& stream, std::string_view outputDir, std::string_view extractFolder);
void ExtractTar(std::istream& stream, std::string_view outputDir, std::string_view extractFolder);

// ---- Failures of the studio's backend: to the crash reporter, and to who waits for an answer
void HandleZenkException(const std::exception& e, const engine::Callback<const ErrorResponse&>& sendDataToObservable,
                         Crashlytics_Action errorAction);

}  // namespace Utility
