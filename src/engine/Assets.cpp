#include "engine/Assets.h"

#include <SDL.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

namespace engine::Assets {
namespace {

std::string& Folder() {
  static std::string folder = [] {
    const std::unique_ptr<char, void (*)(void*)> program(SDL_GetBasePath(), SDL_free);
    return FolderFor(program ? program.get() : ".");
  }();
  return folder;
}

std::map<std::string, std::string, std::less<>>& Provided() {
  static std::map<std::string, std::string, std::less<>> all;
  return all;
}

}  // namespace

std::string FolderFor(std::string_view program) {
  for (const char* place : {"assets", "../share/pawnmere/assets"}) {
    std::string folder = fmt::format("{}/{}", program, place);
    if (std::filesystem::is_directory(folder)) return folder;
  }
  return PAWNMERE_ASSETS;
}

bool StaysInside(std::string_view path) {
  if (path.empty() || path.front() == '/' || path.find('\0') != path.npos) return false;
  for (const auto& part : std::filesystem::path(path))
    if (part == "..") return false;
  return true;
}

std::optional<std::string> Read(std::string_view path) {
  if (auto found = Provided().find(path); found != Provided().end()) return found->second;
  if (!StaysInside(path)) return std::nullopt;
  std::string full = Folder() + "/" + std::string(path);
  if (!std::filesystem::is_regular_file(full)) return std::nullopt;
  std::ifstream file(full, std::ios::binary);
  if (!file) return std::nullopt;
  std::ostringstream content;
  content << file.rdbuf();
  return std::move(content).str();
}

void Write(std::string_view path, std::string_view content) {
  std::ofstream file;
  if (StaysInside(path)) file.open(Folder() + "/" + std::string(path), std::ios::binary);
  if (!(file << content << std::flush)) throw std::runtime_error(fmt::format("can't write the asset {}", path));
}

bool Exists(std::string_view path) {
  if (Provided().contains(path)) return true;
  return StaysInside(path) && std::filesystem::is_regular_file(Folder() + "/" + std::string(path));
}

std::vector<std::string> List(std::string_view folder, std::string_view ending) {
  std::vector<std::string> all;
  std::error_code error;
  std::filesystem::path root = Folder();
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder, error)) {
    std::string path = entry.path().lexically_relative(root).generic_string();
    if (entry.is_regular_file() && path.ends_with(ending)) all.push_back(std::move(path));
  }
  std::sort(all.begin(), all.end());
  return all;
}

void Provide(std::string_view path, std::string content) {
  Provided().insert_or_assign(std::string(path), std::move(content));
}

void ClearProvided(std::string_view folder) {
  std::erase_if(Provided(), [folder](const auto& one) { return one.first.starts_with(folder); });
}

std::string SetFolder(std::string_view folder) { return std::exchange(Folder(), std::string(folder)); }

std::string_view Beside::file_;

std::string Beside::Name(std::string_view name) {
  if (!name.starts_with("./")) return std::string(name);
  return fmt::format("{}{}", file_.substr(0, file_.rfind('/') + 1), name.substr(2));
}

}  // namespace engine::Assets
