#pragma once
// Pictures that were drawn for a size, in one file of the data folder, so that the next start need not draw them again.

#include <optional>
#include <unordered_map>

#include "engine/Picture.h"
#include "engine/World.h"

namespace engine {

class KeptPictures : public System {
 public:
  KeptPictures();
  ~KeptPictures() override;

  // Ids tell pictures of any content and size apart. A damaged one counts as missing.
  std::optional<Picture> Find(std::uint64_t id) const;
  void Keep(std::uint64_t id, Picture picture);  // nothing without a data folder

 private:
  struct Place {
    std::int64_t start;
    std::uint32_t length;
    std::uint16_t width, height;
  };
  void ReadPlaces();
  void Write(const std::string& record);

  int file_ = -1;
  std::int64_t size_ = 0;  // of the file
  std::unordered_map<std::uint64_t, Place> places_;
};

// Small and quick for flat art.
std::string Pack(const Picture& picture);
std::optional<Picture> Unpack(std::string_view packed, int width, int height);

}  // namespace engine
