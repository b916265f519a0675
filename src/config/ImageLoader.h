#pragma once
// Shows a picture from an address on its own object, and keeps it in a file.

#include <string>

#include "engine/Component.h"

class ImageLoader : public engine::Component {
 public:
  // `path` is in the data folder, with or without a slash in front. Without a picture nothing changes.
  engine::Routine LoadImage(std::string url, std::string path);
};
