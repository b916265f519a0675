#pragma once
// Pictures: pixels in memory, and sprites, which are what graphics show.

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Painter.h"

namespace engine {

// Pixels in memory: RGBA, rows from the top, colours not multiplied by alpha. Any thread may work on one.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;

  Picture() = default;
  Picture(int width, int height)
      : width(width), height(height), pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4) {}
  std::uint8_t* At(int x, int y) { return &pixels[(static_cast<std::size_t>(y) * width + x) * 4]; }
  const std::uint8_t* At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }

  // The content of a PNG or JPEG file; none when it is damaged, something else or larger than 4096 pixels.
  static std::optional<Picture> Decode(std::string_view file);
  // What lies in the middle and has that shape.
  Picture CutToShape(int width, int height) const;
  // Each pixel becomes the mean of what it covers, which is at least the size of a pixel.
  Picture Resized(int width, int height) const;
  void RoundCorners(float radius);
  // Throws when the file can't be written.
  void WritePng(const std::string& path) const;
};

// A picture by name: "ui/panel" is assets/ui/panel.svg, or else .png. An SVG is drawn anew for each size in which it is
// shown, so it stays crisp. It may consist of shapes, paths and gradients; texts, filters, masks and <use> are ignored.
// Copies share the picture.
class Sprite {
 public:
  Sprite() = default;
  // A missing one is a plain marked box; the log tells it once.
  static Sprite Find(std::string_view name);
  static bool Exists(std::string_view name);
  // Made at run time, as from a download. `size` in units, by default one for each pixel.
  static Sprite Of(Picture picture, Vec2 size = {});
  // Of the same picture in several sizes, the largest first. The next larger one is shown as it is, so that nothing is
  // left to be done but to draw it.
  static Sprite Of(std::vector<Picture> sizes);
  // From 0, the finest, to 2. A coarser one leaves more memory to a small device: pictures that are no longer shown go
  // sooner, and a graphics card gets the largest, such as grounds and boards, in fewer pixels.
  static void SetQuality(int level);
  // Files are kept once read; tests that change them ask for a new look.
  static void ForgetAll(std::string_view folder = "");

  explicit operator bool() const { return data_ != nullptr; }
  friend bool operator==(const Sprite&, const Sprite&) = default;
  const std::string& Name() const;  // "" for one made at run time
  Vec2 Size() const;                // units

  struct Cut {
    float corner = 0;     // radius of rounded corners, in pixels
    bool covers = false;  // cut at two sides instead of stretched to another shape
  };
  // Its pixels for a place of that size, in pixels.
  TexturePtr Measure(Painter& painter, Vec2 size, const Cut& cut) const;
  TexturePtr Measure(Painter& painter, Vec2 size) const { return Measure(painter, size, {}); }

 private:
  struct Data;
  std::shared_ptr<Data> data_;
};

template <>
struct detail::TypeMaker<Sprite> {
  static const Type* Get();
};

}  // namespace engine
