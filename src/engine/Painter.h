#pragma once
// How graphics draw themselves.

#include <memory>
#include <span>

#include "engine/Math.h"

namespace engine {

// Pixels that can be drawn. Copies of the pointer share them.
class Texture {
 public:
  virtual ~Texture() = default;
  virtual Vec2 Size() const = 0;    // pixels
  virtual bool IsLost() const = 0;  // its window is gone: whoever keeps it makes it anew
};
using TexturePtr = std::shared_ptr<Texture>;

struct Vertex {
  Vec2 at;  // in the space of the graphic
  Vec2 uv;  // 0 to 1, from the upper left corner of the texture
  Color color;
  friend bool operator==(const Vertex&, const Vertex&) = default;
};

class Painter {
 public:
  virtual ~Painter() = default;

  // In the space of the graphic that is being drawn. Without a texture it is plain colour. A `uv` of negative width or
  // height mirrors the picture.
  virtual void Quad(const TexturePtr& texture, const Rect& place, const Color& color,
                    const Rect& uv = {0, 0, 1, 1}) = 0;
  // Several that meet without a seam.
  struct Part {
    Rect place, uv;
  };
  virtual void Quads(const TexturePtr& texture, std::span<const Part> parts, const Color& color) = 0;
  virtual void Triangles(const TexturePtr& texture, std::span<const Vertex> vertices, std::span<const int> indices) = 0;

  // Whether any of it can be seen.
  virtual bool Shows(const Rect& place) const = 0;
  // Pixels for each unit of the graphic that is being drawn, for pictures and letters that are made to measure.
  virtual float PixelsPerUnit() const = 0;

  // RGBA, 8 bits a channel, rows from the top; colours are not multiplied by alpha. Its pixels never change.
  virtual TexturePtr MakeTexture(int width, int height, const void* pixels) = 0;
  // Whether a texture can be shown larger than it is without taking more memory, as by a graphics card.
  virtual bool EnlargesFreely() const { return false; }
};

}  // namespace engine
