#pragma once
// The files that ship with the app, by their path under assets/.

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine::Assets {

// None when missing. A path that leads out of the folder is missing.
std::optional<std::string> Read(std::string_view path);
bool Exists(std::string_view path);
bool StaysInside(std::string_view path);
// Paths below a folder with that ending, in order.
std::vector<std::string> List(std::string_view folder, std::string_view ending);

// On the disk, for the tools of developers. Throws when it fails.
void Write(std::string_view path, std::string_view content);

// A file that stands before those on the disk.
void Provide(std::string_view path, std::string content);
void ClearProvided(std::string_view folder = "");
// Takes another folder. Gives the one before.
std::string SetFolder(std::string_view folder);
// The first one: beside a program that was copied or installed, as assets or ../share/pawnmere/assets, else that of the
// sources.
std::string FolderFor(std::string_view program);

// While one lives, the file of that path is being read, and names in it that begin with "./" are those beside it.
class Beside {
 public:
  explicit Beside(std::string_view file) : outer_(std::exchange(file_, file)) {}
  ~Beside() { file_ = outer_; }
  Beside(const Beside&) = delete;
  static std::string Name(std::string_view name);

 private:
  static std::string_view file_;
  std::string_view outer_;
};

}  // namespace engine::Assets
