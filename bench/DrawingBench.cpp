#include <SDL.h>

#include "Ratio.h"
#include "engine/Entity.h"
#include "engine/Image.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Template.h"

using namespace engine;

namespace {

constexpr int kColumns = 20, kRows = 25;
constexpr int kSide = 48;  // pixels of a picture

Picture Disc(int number) {
  Picture disc(kSide, kSide);
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x) {
      float edge = kSide / 2 - Length(Vec2{float(x) - kSide / 2, float(y) - kSide / 2});
      const std::uint8_t pixel[] = {std::uint8_t(number * 25), 80, 200, std::uint8_t(Clamp01(edge) * 255)};
      std::copy(std::begin(pixel), std::end(pixel), disc.At(x, y));
    }
  return disc;
}

Vec2 Corner(int number) { return {float(number % kColumns) * 50 + 20, float(number / kColumns) * 70 + 30}; }

// What the engine's walk through the scene costs over the bare drawing.
void FrameOf500Sprites(benchmark::State& state) {
  World world;
  Renderer& renderer = Renderer::Install(world, {.pixels = {1080, 1920}});
  Screen::SetReferenceWidth(1080);
  Ref<Entity> canvas = Template::Read("bench", R"(<entity rect="fill"><Canvas/></entity>)").Make();
  Sprite sprites[10];
  for (int i = 0; i < 10; ++i) sprites[i] = Sprite::Of(Disc(i));
  for (int i = 0; i < kColumns * kRows; ++i) {
    Ref<Entity> one = Entity::Create("picture", canvas);
    one->SetPlace(
        {.min = {0, 1}, .max = {0, 1}, .pivot = {0, 1}, .at = Corner(i) * Vec2{1, -1}, .size = {kSide, kSide}});
    one->Add<Image>()->SetSprite(sprites[i % 10]);
  }
  world.Frame();

  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 1080, 1920, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* direct = SDL_CreateSoftwareRenderer(surface);
  SDL_Texture* textures[10];
  for (int i = 0; i < 10; ++i) {
    textures[i] = SDL_CreateTexture(direct, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, kSide, kSide);
    SDL_SetTextureBlendMode(textures[i], SDL_BLENDMODE_BLEND);
    std::vector<std::uint32_t> pixels(kSide * kSide);
    SDL_ConvertPixels(kSide, kSide, SDL_PIXELFORMAT_RGBA32, Disc(i).pixels.data(), kSide * 4, SDL_PIXELFORMAT_ARGB8888,
                      pixels.data(), kSide * 4);
    SDL_UpdateTexture(textures[i], nullptr, pixels.data(), kSide * 4);
  }
  MeasureRatio(
      state, 1.3, [&] { renderer.DrawFrame(); },
      [&] {
        SDL_SetRenderDrawColor(direct, 0, 0, 0, 255);
        SDL_RenderClear(direct);
        for (int i = 0; i < kColumns * kRows; ++i) {
          SDL_FRect to{Corner(i).x, Corner(i).y, kSide, kSide};
          SDL_RenderCopyF(direct, textures[i % 10], nullptr, &to);
        }
        SDL_RenderFlush(direct);
      });
  SDL_DestroyRenderer(direct);
  SDL_FreeSurface(surface);
  Screen::SetReferenceWidth(1280);
}
BENCHMARK(FrameOf500Sprites);

}  // namespace
