#include <SDL.h>

#include "Ratio.h"
#include "engine/Entity.h"
#include "engine/Fonts.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/Template.h"
#include "engine/Unicode.h"

using namespace engine;

namespace {

constexpr int kColumns = 20, kRows = 25;
constexpr int kSide = 48;  // pixels of a picture
constexpr int kLabels = 100;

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

std::string NameOf(int number) { return fmt::format("Player {}", number + 100); }
Vec2 Corner(int number) { return {float(number % kColumns) * 50 + 20, float(number / kColumns) * 70 + 30}; }

// What the engine's walk through the scene costs over the bare drawing.
void FrameOf500SpritesAnd100Labels(benchmark::State& state) {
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
  for (int i = 0; i < kLabels; ++i) {
    Ref<Entity> one = Entity::Create("label", canvas);
    one->SetPlace(
        {.min = {0, 1}, .max = {0, 1}, .pivot = {0, 1}, .at = Corner(5 * i) * Vec2{1, -1}, .size = {250, 60}});
    Ref<Label> label = one->Add<Label>();
    label->SetHorizontalAlign(Horizontal::Left);
    label->SetFontSize(40);
    label->SetText(NameOf(i));
  }
  world.Frame();
  Vec2 word = Fonts::Get().Write(renderer.GetPainter(), Unicode::ToUtf16(NameOf(50)), {.script = 'Latn'}, 40, 0)->size;

  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 1080, 1920, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* direct = SDL_CreateSoftwareRenderer(surface);
  auto makeTexture = [direct](int width, int height, const void* pixels) {
    SDL_Texture* made = SDL_CreateTexture(direct, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
    SDL_SetTextureBlendMode(made, SDL_BLENDMODE_BLEND);
    std::vector<std::uint32_t> turned(std::size_t(width) * std::size_t(height));
    SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, pixels, width * 4, SDL_PIXELFORMAT_ARGB8888, turned.data(),
                      width * 4);
    SDL_UpdateTexture(made, nullptr, turned.data(), width * 4);
    return made;
  };
  SDL_Texture *discs[10], *words[kLabels];
  for (int i = 0; i < 10; ++i) discs[i] = makeTexture(kSide, kSide, Disc(i).pixels.data());
  // Letters cover about a quarter of their texture.
  std::vector<std::uint32_t> letters(std::size_t(word.x * word.y), 0x00FFFFFF);
  for (std::size_t i = 0; i < letters.size(); i += 16) std::fill_n(letters.begin() + std::ptrdiff_t(i), 4, ~0u);
  for (SDL_Texture*& one : words) one = makeTexture(int(word.x), int(word.y), letters.data());

  MeasureRatio(
      state, 1.3, [&] { renderer.DrawFrame(); },
      [&] {
        SDL_SetRenderDrawColor(direct, 0, 0, 0, 255);
        SDL_RenderClear(direct);
        for (int i = 0; i < kColumns * kRows; ++i) {
          SDL_FRect to{Corner(i).x, Corner(i).y, kSide, kSide};
          SDL_RenderCopyF(direct, discs[i % 10], nullptr, &to);
        }
        for (int i = 0; i < kLabels; ++i) {
          SDL_FRect to{Corner(5 * i).x, Corner(5 * i).y, word.x, word.y};
          SDL_RenderCopyF(direct, words[i], nullptr, &to);
        }
        SDL_RenderFlush(direct);
      });
  SDL_DestroyRenderer(direct);
  SDL_FreeSurface(surface);
  Screen::SetReferenceWidth(1280);
}
BENCHMARK(FrameOf500SpritesAnd100Labels);

}  // namespace
