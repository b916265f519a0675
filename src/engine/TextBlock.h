#pragma once
// A styled text laid out in lines. Labels draw what comes of it.

#include "engine/Fonts.h"
#include "engine/TextTags.h"

namespace engine {

struct TextOptions {
  Horizontal align = Horizontal::Centre;
  float lineSpacing = 0, wordSpacing = 0;  // hundredths of the size
  std::optional<bool> rightToLeft;         // as most letters run without one
  // Width of an inline sprite for each unit of its height.
  std::function<float(const std::string&)> spriteShape;
};

// Inline sprites are a bit higher than the letters; both in parts of the size.
constexpr float kSpriteHeight = 1.15f, kSpriteBelow = 0.22f;

class TextBlock {
 public:
  // Places are in units from the upper left corner of the block; y grows downwards.
  struct Run {
    std::u16string_view text;
    const TextStyle* style;
    Lettering how;
    float x, baseline, width;
  };

  TextBlock() = default;
  TextBlock(const TextBlock&) = delete;

  void Set(StyledText text, TextOptions options);
  // The size that it takes in lines of that width; false when a word had to be cut. With `width` 0 only the text itself
  // ends lines.
  bool Measure(float width, Vec2& size) const;
  // Fills the runs, for a box of that width.
  void Arrange(float boxWidth, bool wraps);

  // For whoever edits the text, in units of UTF-16. A caret stands before a unit, or behind the last one; its place has
  // the height of the line and no width.
  struct Caret {
    float x, top, height;
  };
  Caret CaretAt(int unit) const;
  int UnitAt(Vec2 point) const;                // where a finger there puts the caret
  std::pair<int, int> LineAt(int unit) const;  // the first and the last caret of the line in which that one stands
  bool RunsLeft() const { return runsLeft_; }  // as all of its lines do

  const std::vector<Run>& Runs() const { return runs_; }
  Vec2 Size() const { return size_; }
  const TextOptions& Options() const { return options_; }

 private:
  // The smallest part that is placed by itself: a word or a part of one, blanks, a sprite, a line break.
  struct Atom {
    int start, end;
    const TextStyle* style;
    Lettering how;
    std::uint8_t level;  // odd from right to left
    float width;
    bool isBlank, isBreak, endsWord;  // a line may end after it
  };
  struct Line {
    std::size_t begin, end;
    float width, ascent, descent, advance;  // advance to the next line's top
  };

  struct LineStart {
    int unit;
    Caret caret;  // before its first letter
    float baseline;
  };

  std::size_t LineOf(int unit) const;
  std::pair<int, int> EndsOf(std::size_t line) const;
  void Split();
  void SetWidth(Atom& atom) const;
  bool BreakLines(std::vector<Atom>& atoms, float width, std::vector<Line>& lines) const;
  bool Cut(std::vector<Atom>& atoms, std::size_t at, float width) const;
  Line Finish(const std::vector<Atom>& atoms, std::size_t begin, std::size_t end) const;
  void PlaceLine(const std::vector<Atom>& atoms, const Line& line, float x, float baseline);

  StyledText text_;
  TextOptions options_;
  std::vector<Atom> atoms_;
  std::vector<Run> runs_;
  std::vector<LineStart> lineStarts_;  // never empty once it is arranged
  bool runsLeft_ = false;
  Vec2 size_;
};

}  // namespace engine
