#include "engine/SdlPainter.h"

#include <SDL.h>

#include "engine/Log.h"
#include "engine/Raster.h"

namespace engine {
namespace {

// In the software renderer textures of this format are the fastest to draw; graphics cards like it as well.
constexpr auto kFormat = SDL_PIXELFORMAT_ARGB8888;

Uint8 Byte(float channel) { return static_cast<Uint8>(Clamp01(channel) * 255 + 0.5f); }

void Report(const char* what) { Log::WarnOnce(fmt::format("{}: {}", what, SDL_GetError())); }

}  // namespace

// Outlives the painter in the textures that others still hold.
struct SdlPainter::Device {
  SDL_Renderer* renderer;
};

struct SdlPainter::SdlTexture final : Texture {
  SdlTexture(std::shared_ptr<Device> device, SDL_Texture* handle, int width, int height)
      : device(std::move(device)), handle(handle), width(width), height(height) {
    SDL_SetTextureBlendMode(handle, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(handle, SDL_ScaleModeLinear);
  }
  ~SdlTexture() override {
    if (device->renderer) SDL_DestroyTexture(handle);
  }
  Vec2 Size() const override { return {float(width), float(height)}; }
  bool IsLost() const override { return !device->renderer; }

  std::shared_ptr<Device> device;
  SDL_Texture* handle;
  int width, height;
  Picture copy;  // for smooth triangles without a graphics card; colours multiplied by alpha
};

SdlPainter::SdlPainter(SDL_Renderer* renderer) : device_(new Device{renderer}), renderer_(renderer) {
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer, &info);
  isSoftware_ = info.flags & SDL_RENDERER_SOFTWARE;
}

SdlPainter::~SdlPainter() {
  SDL_DestroyRenderer(renderer_);  // with all its textures
  device_->renderer = nullptr;
}

// ---- Textures

TexturePtr SdlPainter::MakeTexture(int width, int height, const void* pixels) {
  SDL_Texture* made = SDL_CreateTexture(renderer_, kFormat, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!made) throw std::runtime_error(fmt::format("no texture of {}x{}: {}", width, height, SDL_GetError()));
  auto texture = std::make_shared<SdlTexture>(device_, made, width, height);
  if (pixels) UpdateTexture(*texture, 0, 0, width, height, pixels);
  return texture;
}

void SdlPainter::UpdateTexture(Texture& texture, int x, int y, int width, int height, const void* pixels) {
  auto& target = static_cast<SdlTexture&>(texture);
  std::vector<std::uint32_t> turned(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
  SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, pixels, width * 4, kFormat, turned.data(), width * 4);
  SDL_Rect place{x, y, width, height};
  SDL_UpdateTexture(target.handle, &place, turned.data(), width * 4);
  if (!isSoftware_) return;

  if (target.copy.width == 0) target.copy = Picture(target.width, target.height);
  auto* from = static_cast<const std::uint8_t*>(pixels);
  for (int row = 0; row < height; ++row) {
    std::uint8_t* to = target.copy.At(x, y + row);
    for (int column = 0; column < width; ++column, from += 4, to += 4) {
      for (int i = 0; i < 3; ++i) to[i] = std::uint8_t(from[i] * from[3] / 255);
      to[3] = from[3];
    }
  }
}

TexturePtr SdlPainter::MakeTarget(int width, int height) {
  SDL_Texture* made = SDL_CreateTexture(renderer_, kFormat, SDL_TEXTUREACCESS_TARGET, width, height);
  if (!made) throw std::runtime_error(fmt::format("no picture of {}x{} to draw in: {}", width, height, SDL_GetError()));
  return std::make_shared<SdlTexture>(device_, made, width, height);
}

// What was drawn over a clear ground has its colours multiplied by alpha; takes that back.
void SdlPainter::FinishTarget(const TexturePtr& target) {
  Picture drawn(int(target->Size().x), int(target->Size().y));
  ReadPixels(drawn.pixels.data(), drawn.width);
  SDL_SetRenderTarget(renderer_, nullptr);
  DivideByAlpha(drawn);
  UpdateTexture(*target, 0, 0, drawn.width, drawn.height, drawn.pixels.data());
}

void SdlPainter::Finish() {
  SDL_RenderFlush(renderer_);
  passing_.clear();
}

void SdlPainter::ReadPixels(void* pixels, int width) {
  if (SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_RGBA32, pixels, width * 4))
    throw std::runtime_error(fmt::format("the picture can't be read back: {}", SDL_GetError()));
}

// ---- The view

void SdlPainter::Begin(const View& view, const TexturePtr& target, const Color& background) {
  view_ = view;
  SDL_SetRenderTarget(renderer_, target ? static_cast<SdlTexture&>(*target).handle : nullptr);
  clips_.assign(1, {0, 0, view.pixels.x, view.pixels.y});
  UseClip();
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
  if (background.a > 0 || target) {
    SDL_SetRenderDrawColor(renderer_, Byte(background.r), Byte(background.g), Byte(background.b), Byte(background.a));
    SDL_RenderClear(renderer_);
  }
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_BLEND);
}

void SdlPainter::SetSpace(const Affine& world) {
  float scale = view_.pixelsPerUnit;
  xx_ = world.x.x * scale, xy_ = world.y.x * scale;
  yx_ = -world.x.y * scale, yy_ = -world.y.y * scale;
  x_ = (world.at.x - view_.centre.x) * scale + view_.pixels.x / 2;
  y_ = (view_.centre.y - world.at.y) * scale + view_.pixels.y / 2;
  bool isStraight = xy_ == 0 && yx_ == 0;
  pixelsPerUnit_ =
      isStraight ? std::max(std::abs(xx_), std::abs(yy_)) : std::max(std::hypot(xx_, yx_), std::hypot(xy_, yy_));
}

SdlPainter::Box SdlPainter::Bounds(const Rect& place) const {
  Vec2 a = ToPixels(place.Min()), b = ToPixels(place.Max());
  if (xy_ != 0 || yx_ != 0) {
    Vec2 c = ToPixels({place.x, place.y + place.height}), d = ToPixels({place.x + place.width, place.y});
    return {std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y}), std::max({a.x, b.x, c.x, d.x}),
            std::max({a.y, b.y, c.y, d.y})};
  }
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

bool SdlPainter::Shows(const Rect& place) const { return Bounds(place).Meets(clips_.back()); }

void SdlPainter::UseClip() {
  const Box& box = clips_.back();
  SDL_Rect area{int(box.left), int(box.top), int(box.right - box.left), int(box.bottom - box.top)};
  SDL_RenderSetClipRect(renderer_, clips_.size() > 1 ? &area : nullptr);
}

bool SdlPainter::PushClip(const Rect& place) {
  Box box = Bounds(place);
  const Box& around = clips_.back();
  box = {std::max(std::round(box.left), around.left), std::max(std::round(box.top), around.top),
         std::min(std::round(box.right), around.right), std::min(std::round(box.bottom), around.bottom)};
  if (box.right <= box.left || box.bottom <= box.top) return false;
  clips_.push_back(box);
  UseClip();
  return true;
}

void SdlPainter::PopClip() {
  clips_.pop_back();
  UseClip();
}

// ---- Drawing

void SdlPainter::Quad(const TexturePtr& texture, const Rect& place, const Color& color, const Rect& uv) {
  Box box = Bounds(place);
  if (color.a <= 0 || !box.Meets(clips_.back()) || (texture && texture->IsLost())) return;
  if (xy_ != 0 || yx_ != 0) {
    const Part part[] = {{place, uv}};
    return Quads(texture, part, color);
  }

  // On whole pixels, so that neighbours meet and pictures stay crisp.
  SDL_FRect to{std::round(box.left), std::round(box.top), 0, 0};
  to.w = std::round(box.right) - to.x;
  to.h = std::round(box.bottom) - to.y;
  if (!texture) {
    SDL_SetRenderDrawColor(renderer_, Byte(color.r), Byte(color.g), Byte(color.b), Byte(color.a));
    SDL_RenderFillRectF(renderer_, &to);
    return;
  }
  auto& source = static_cast<const SdlTexture&>(*texture);
  SDL_Rect from{int(std::lround(std::min(uv.x, uv.x + uv.width) * source.width)),
                int(std::lround(std::min(uv.y, uv.y + uv.height) * source.height)),
                int(std::lround(std::abs(uv.width) * source.width)),
                int(std::lround(std::abs(uv.height) * source.height))};
  // What was made to measure is copied pixel by pixel.
  float spare = uv == Rect{0, 0, 1, 1} ? 1 : 0.01f;
  auto fits = [spare](float made, float wanted) { return made > wanted - 0.01f && made < wanted + spare; };
  if (fits(float(from.w), box.right - box.left) && fits(float(from.h), box.bottom - box.top)) {
    to.w = float(from.w);
    to.h = float(from.h);
  }
  SDL_SetTextureColorMod(source.handle, Byte(color.r), Byte(color.g), Byte(color.b));
  SDL_SetTextureAlphaMod(source.handle, Byte(color.a));
  int flip =
      ((xx_ < 0) != (uv.width < 0) ? SDL_FLIP_HORIZONTAL : 0) | ((yy_ > 0) != (uv.height < 0) ? SDL_FLIP_VERTICAL : 0);
  int failed = flip ? SDL_RenderCopyExF(renderer_, source.handle, &from, &to, 0, nullptr, SDL_RendererFlip(flip))
                    : SDL_RenderCopyF(renderer_, source.handle, &from, &to);
  if (failed) Report("drawing a picture");
}

void SdlPainter::Quads(const TexturePtr& texture, std::span<const Part> parts, const Color& color) {
  if (xy_ == 0 && yx_ == 0) {
    for (const Part& part : parts) Quad(texture, part.place, color, part.uv);
    return;
  }
  std::vector<Vertex> corners;
  std::vector<int> order;
  for (const auto& [place, uv] : parts) {
    int first = int(corners.size());
    Vec2 low = place.Min(), high = place.Max();
    corners.insert(corners.end(), {{{low.x, high.y}, uv.Min(), color},
                                   {high, {uv.x + uv.width, uv.y}, color},
                                   {{high.x, low.y}, uv.Max(), color},
                                   {low, {uv.x, uv.y + uv.height}, color}});
    order.insert(order.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  Triangles(texture, corners, order);
}

void SdlPainter::Triangles(const TexturePtr& texture, std::span<const Vertex> vertices, std::span<const int> indices) {
  vertices_.clear();
  Box box{INFINITY, INFINITY, -INFINITY, -INFINITY};
  for (const Vertex& one : vertices) {
    Vec2 at = ToPixels(one.at);
    box = {std::min(box.left, at.x), std::min(box.top, at.y), std::max(box.right, at.x), std::max(box.bottom, at.y)};
    vertices_.push_back({at, one.uv, one.color});
  }
  if (vertices.empty() || !box.Meets(clips_.back()) || (texture && texture->IsLost())) return;
  if (isSoftware_) return DrawSmoothly(texture, vertices_, indices);

  sdlVertices_.clear();
  for (const Vertex& one : vertices_)
    sdlVertices_.push_back({{one.at.x, one.at.y},
                            {Byte(one.color.r), Byte(one.color.g), Byte(one.color.b), Byte(one.color.a)},
                            {one.uv.x, one.uv.y}});
  SDL_Texture* handle = texture ? static_cast<const SdlTexture&>(*texture).handle : nullptr;
  if (handle) {
    SDL_SetTextureColorMod(handle, 255, 255, 255);
    SDL_SetTextureAlphaMod(handle, 255);
  }
  if (SDL_RenderGeometry(renderer_, handle, sdlVertices_.data(), int(sdlVertices_.size()), indices.data(),
                         int(indices.size())))
    Report("drawing triangles");
}

void SdlPainter::DrawSmoothly(const TexturePtr& texture, std::span<const Vertex> vertices,
                              std::span<const int> indices) {
  const Box& clip = clips_.back();
  const Picture* source = texture ? &static_cast<const SdlTexture&>(*texture).copy : nullptr;
  if (source && source->width == 0) return;
  Raster drawn =
      DrawTriangles(source, vertices, indices, {clip.left, clip.top, clip.right - clip.left, clip.bottom - clip.top});
  if (drawn.picture.width == 0) return;
  passing_.push_back(MakeTexture(drawn.picture.width, drawn.picture.height, drawn.picture.pixels.data()));
  SDL_Rect to{drawn.left, drawn.top, drawn.picture.width, drawn.picture.height};
  SDL_RenderCopy(renderer_, static_cast<const SdlTexture&>(*passing_.back()).handle, nullptr, &to);
}

}  // namespace engine
