#pragma once
// Files of the app's own data folder. Written by a temporary file and a rename, readable for their owner alone.

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::Files {

// Holds a data folder for one run of the app, from before its world until after it, and removes what a write that was
// cut off has left there.
class Claim {
 public:
  explicit Claim(const std::string& folder);
  ~Claim();
  Claim(const Claim&) = delete;

  bool IsRefused() const { return isRefused_; }  // another run has it

 private:
  int folder_ = -1;
  bool isRefused_ = false;
};

// Paths are relative to the data folder and stay inside it; one that leads out is refused with an exception. In a
// world without a data folder files live in memory.
std::optional<std::string> Read(std::string_view path);  // none when missing; throws when it can't be read
std::function<std::optional<std::string>()> Reader(std::string_view path);  // the same, for a worker to call
void Write(std::string_view path, std::string_view content);  // makes missing folders; throws when it fails
// The same, for a worker to call: the disk can take longer than a frame.
std::function<void(std::string_view content)> Writer(std::string_view path);
// At its end, where a kill of the app leaves it; makes a missing file. One that fails leaves the file as it was.
void Append(std::string_view path, std::string_view content);
void Move(std::string_view from, std::string_view to);  // replaces what is there; throws when it fails
bool Exists(std::string_view path);
// A file or a folder with all in it. What can't be deleted stays, which is told in the log and by false.
bool Delete(std::string_view path);
// Folders come with their first file; this is for those that may stay empty. Throws when it fails.
void CreateFolder(std::string_view path);
bool IsFolder(std::string_view path);
std::vector<std::string> List(std::string_view folder);  // names, in order
struct Space {
  std::int64_t occupied = 0, free = 0;  // bytes
};
Space SpaceOf(std::string_view folder);  // what it takes, and what more could; zeros when files live in memory
// Where it lies on the disk, for a viewer or a share sheet. Empty when files live in memory.
std::string Full(std::string_view path);

}  // namespace engine::Files
