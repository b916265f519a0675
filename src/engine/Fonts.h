#pragma once
// Fonts, and written letters as textures. Labels stand on this.

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Painter.h"
#include "engine/World.h"

namespace engine {

// How a stretch of text in one style, script and direction is written.
struct Lettering {
  int face = 0;              // see Fonts::Find
  std::uint32_t script = 0;  // four letters, "Latn"; 0 for a stretch without a script of its own
  bool rightToLeft = false, bold = false, italic = false;
  float letterSpacing = 0, wordSpacing = 0;  // in parts of the size
  friend bool operator==(const Lettering&, const Lettering&) = default;
};

// White letters; with an outline the texture holds the letters in its upper half and the outline in its lower one.
struct Writing {
  TexturePtr texture;
  Vec2 size;       // pixels of one half
  float baseline;  // pixels from its top
  bool isOutlined;
};
using WritingPtr = std::shared_ptr<const Writing>;

class Fonts : public System {
 public:
  Fonts();
  ~Fonts() override;
  static Fonts& Get();  // of this world

  // A face by its name, "Quicksand-Light", or by a path that begins with the kind of letters, "Arabic/Name". An unknown
  // name gives the usual face for these letters.
  int Find(std::string_view name) const;
  // The face that writes a character: the wanted one, else the one that wrote the character before, else any.
  int For(char32_t character, int wanted, int before);

  // For size 1
  float Ascent(int face);
  float Descent(int face);
  float Width(std::u16string_view text, const Lettering& how);

  WritingPtr Write(Painter& painter, std::u16string_view text, const Lettering& how, float pixels, int outlinePixels);

 private:
  struct Face;
  struct Open;
  struct Kept {
    WritingPtr writing;
    std::size_t pixels;
  };

  void FindFaces();
  int Named(std::string_view name) const;  // -1 when the system has none
  const Face& Measured(int face);
  Open& At(int face, const Lettering& how, float pixels, int outline);

  std::vector<Face> faces_;  // the usual one, then the best first
  std::map<std::string, int, std::less<>> names_;
  std::unordered_map<char32_t, int> others_;  // for characters that the usual face lacks
  std::vector<std::unique_ptr<Open>> open_;   // the one used last stands last
  std::unordered_map<std::string, Kept> written_;
  std::size_t writtenPixels_ = 0;
};

}  // namespace engine
