#include <SDL.h>

#include "Ratio.h"
#include "engine/Entity.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Template.h"

using namespace engine;

namespace {

constexpr float kWidth = 1080, kHeight = 1920;
constexpr int kColumns = 20, kRows = 25;
constexpr float kSide = 48;  // pixels of a picture

// Notes the textured rectangles of a scene, to draw them again with nothing but SDL.
class Notes : public Painter {
 public:
  Notes()
      : surface_(SDL_CreateRGBSurfaceWithFormat(0, int(kWidth), int(kHeight), 32, SDL_PIXELFORMAT_ARGB8888)),
        renderer_(SDL_CreateSoftwareRenderer(surface_)) {}
  ~Notes() override {
    SDL_DestroyRenderer(renderer_);
    SDL_FreeSurface(surface_);
  }

  void Take(Graphic& graphic) {
    origin_ = graphic.entity().Position().Flat();
    graphic.Draw(*this, graphic.Tint());
  }
  void Draw() const {
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    for (const auto& [texture, from, to] : all_) SDL_RenderCopyF(renderer_, texture, &from, &to);
    SDL_RenderFlush(renderer_);
  }

  void Quad(const TexturePtr& texture, const Rect& place, const Color&, const Rect& uv) override {
    auto& noted = static_cast<Noted&>(*texture);
    Vec2 size = noted.Size() * uv.Size();
    all_.push_back(
        {noted.handle,
         {int(uv.x * noted.Size().x), int(uv.y * noted.Size().y), int(size.x), int(size.y)},
         {std::round(origin_.x + place.x), std::round(kHeight - origin_.y - place.Max().y), size.x, size.y}});
  }
  void Quads(const TexturePtr&, std::span<const Part>, const Color&) override {}
  void Triangles(const TexturePtr&, std::span<const Vertex>, std::span<const int>) override {}
  bool Shows(const Rect&) const override { return true; }
  float PixelsPerUnit() const override { return 1; }
  TexturePtr MakeTexture(int width, int height, const void* pixels) override {
    auto made = std::make_shared<Noted>();
    made->size = {float(width), float(height)};
    made->handle = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
    SDL_SetTextureBlendMode(made->handle, SDL_BLENDMODE_BLEND);
    std::vector<std::uint32_t> turned(std::size_t(width) * std::size_t(height));
    SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, pixels, width * 4, SDL_PIXELFORMAT_ARGB8888, turned.data(),
                      width * 4);
    SDL_UpdateTexture(made->handle, nullptr, turned.data(), width * 4);
    return made;
  }
  void UpdateTexture(Texture&, int, int, int, int, const void*) override {}

 private:
  struct Noted : Texture {
    Vec2 Size() const override { return size; }
    bool IsLost() const override { return true; }  // so that the engine's renderer makes its own
    Vec2 size;
    SDL_Texture* handle;
  };
  struct Rectangle {
    SDL_Texture* texture;
    SDL_Rect from;
    SDL_FRect to;
  };

  SDL_Surface* surface_;
  SDL_Renderer* renderer_;
  Vec2 origin_;
  std::vector<Rectangle> all_;
};

Sprite Disc(int number) {
  Picture disc(kSide, kSide);
  for (int y = 0; y < disc.height; ++y)
    for (int x = 0; x < disc.width; ++x) {
      float edge = kSide / 2 - Length(Vec2{float(x) - kSide / 2, float(y) - kSide / 2});
      const std::uint8_t pixel[] = {std::uint8_t(number * 25), 80, 200, std::uint8_t(Clamp01(edge) * 255)};
      std::copy(std::begin(pixel), std::end(pixel), disc.At(x, y));
    }
  return Sprite::Of(std::move(disc));
}

template <class T>
Ref<T> Add(const Ref<Entity>& canvas, int place, Vec2 size) {
  Ref<Entity> one = Entity::Create("one", canvas);
  Vec2 corner{float(place % kColumns) * 50 + 20, -float(place / kColumns) * 70 - 30};
  one->SetPlace({.min = {0, 1}, .max = {0, 1}, .pivot = {0, 1}, .at = corner, .size = size});
  return one->Add<T>();
}

// What the engine's walk through the scene costs over the bare drawing.
void FrameOf500SpritesAnd100Labels(benchmark::State& state) {
  World world;
  Renderer& renderer = Renderer::Install(world, {.pixels = {kWidth, kHeight}});
  Screen::SetReferenceWidth(kWidth);
  Ref<Entity> canvas = Template::Read("bench", R"(<entity rect="fill"><Canvas/></entity>)").Make();
  Sprite discs[10];
  for (int i = 0; i < 10; ++i) discs[i] = Disc(i);
  for (int i = 0; i < kColumns * kRows; ++i) Add<Image>(canvas, i, {kSide, kSide})->SetSprite(discs[i % 10]);
  for (int i = 0; i < 100; ++i) {
    Ref<Label> label = Add<Label>(canvas, i * 5, {250, 60});
    label->SetFontSize(40);
    label->SetText(fmt::format("Player {}", i + 100));
  }
  world.Frame();

  Notes notes;
  for (const Ref<Graphic>& one : canvas->AllInChildren<Graphic>()) notes.Take(*one);
  MeasureRatio(
      state, 1.3, [&] { renderer.DrawFrame(); }, [&] { notes.Draw(); });
  Screen::SetReferenceWidth(1280);
}
BENCHMARK(FrameOf500SpritesAnd100Labels);

}  // namespace
